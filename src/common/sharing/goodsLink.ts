import { addressOf, readAddress } from '@/kit'
import { appConfig } from '../settings'

/** The web site's page for a salesperson's goods link. */
const sitePage = '/goodsDetail'

/** The address of such a link. */
export const goodsLinkOf = (scene: string) =>
  new URL(appConfig.h5Site + addressOf(sitePage, { scene }), location.href).href

/** When the app itself is hosted at that site, the link opens the goods here. */
export function followGoodsLink(address: string) {
  const { path, query } = readAddress(address)
  return path === sitePage ? salesLinkOf(query.scene ?? '') : address
}

/** The goods page for a salesperson's link. */
export const salesLinkOf = (scene: string) => addressOf('/pages_goods/detail', { productType: 3, scene })
