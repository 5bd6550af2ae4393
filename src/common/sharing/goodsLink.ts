import { addressOf, readAddress } from '@/kit'
import { appConfig } from '../settings'

/** Where the H5 site shows the goods of a salesperson's link. */
const sitePage = '/goodsDetail'

/** Such a link, by its key. */
export const goodsLinkOf = (scene: string) =>
  new URL(appConfig.h5Site + addressOf(sitePage, { scene }), location.href).href

/** That site may be this app: then the link opens the goods all the same. */
export function followGoodsLink(address: string) {
  const { path, query } = readAddress(address)
  return path === sitePage ? salesLinkOf(query.scene ?? '') : address
}

/** The goods' page in the app, which follows the key of a salesperson. */
export const salesLinkOf = (scene: string) => addressOf('/pages_goods/detail', { productType: 3, scene })
