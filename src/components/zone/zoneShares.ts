import { addressOf } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { directSalesApi } from '@/common/api/directSales'
import type { Yuan } from '@/common/api/goods'
import { decimalMath } from '@/common/decimal'
import type { ApiEnvelope } from '@/common/reply'
import type { Services } from '@/common/services'
import { goodsLinkOf, salesLinkOf } from '@/common/sharing/goodsLink'

/** What a `<zone-share>` shares. */
export interface ZoneShare {
  /** Of the goods; none for the whole zone. */
  id: string
  name: string
  /** The page that friends open. */
  address: () => Promise<string | undefined>
  /** The picture of its poster, which the server makes. */
  poster: () => Promise<ApiEnvelope<string | null>>
  /** The same on the H5 site, where it has one. */
  siteAddress?: () => Promise<string | undefined>
}

/** What a salesperson earns when goods of this price are sold. Nothing when the commission, in percent, is unknown. */
export const shareEarning = (price: Yuan, commission: number | undefined) =>
  commission === undefined ? undefined : decimalMath.state(price).times(commission).div(100).toFixed(2)

interface Shown {
  productId: string
  productName: string
  picture: string | undefined
  price: Yuan
}

const codeOf = (address: string, scene: Record<string, string | number>) => ({
  page: address.slice(1).split('?')[0]!,
  width: '160' as const,
  scene: sceneText(scene),
  envVersion: 'release' as const,
})
const sceneText = (scene: Record<string, string | number>) =>
  Object.entries(scene)
    .map(([key, value]) => `${key}=${value}`)
    .join('&')
const postered = ({ productName, price, picture = '' }: Shown) => ({
  productName,
  productPrice: price,
  productImageUrl: picture,
})

/** The whole zone, recommended by a user. */
export function shareOfZone(services: Services, userId: string): ZoneShare {
  const scene = { sId: userId }
  const address = addressOf('/pages_service/goodProductsZone/shareOfAllProducts', scene)
  return {
    id: '',
    name: '好物专区',
    address: async () => address,
    poster: () => bindApi(directSalesApi, services).shareZonePoster(codeOf(address, scene)),
  }
}

/** Goods of the zone, recommended by a user: what is bought through him brings him a commission. */
export function shareOfZoneGoods(services: Services, goods: Shown, userId: string): ZoneShare {
  const scene = { id: goods.productId, sId: userId, c: 2 }
  const address = addressOf('/pages_service/goodProductsZone/shareOfDesignatedProducts', scene)
  return {
    id: goods.productId,
    name: goods.productName,
    address: async () => address,
    poster: () =>
      bindApi(directSalesApi, services).shareGoodsPoster({ ...codeOf(address, scene), ...postered(goods) }),
  }
}

/** Goods that a salesperson promotes. Their own page opens, by a key that stands for him and them. */
export function shareOfPromotedGoods(services: Services, goods: Shown, userId: string): ZoneShare {
  const api = bindApi(directSalesApi, services)
  const scene = { id: goods.productId, salesmanId: userId, productType: 3, salesModeId: 1 }
  const page = '/pages_goods/detail'
  let key: string | undefined
  /** What friends follow: `link` writes it with the key. */
  const linked = async (link: (key: string) => string) => {
    if (!key) {
      const reply = await api.generateShareParams({ params: sceneText(scene) })
      if (reply.success) key = reply.data ?? undefined
    }
    return key && link(key)
  }
  return {
    id: goods.productId,
    name: goods.productName,
    address: () => linked(salesLinkOf),
    siteAddress: () => linked(goodsLinkOf),
    poster: () => api.shareGoodsPoster({ ...codeOf(page, scene), ...postered(goods) }),
  }
}
