import { addressOf } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { directSalesApi } from '@/common/api/directSales'
import type { Yuan } from '@/common/api/goods'
import { decimalMath } from '@/common/decimal'
import { dataOrThrow, type ApiEnvelope } from '@/common/reply'
import type { Services } from '@/common/services'
import { goodsLinkOf, salesLinkOf } from '@/common/sharing/goodsLink'

/** Something that a `<zone-share>` can share. */
export interface ZoneShare {
  name: string
  /** Resolves to the address that friends open. */
  address: () => Promise<string>
  /** Resolves to the poster, which the server creates. */
  poster: () => Promise<ApiEnvelope<string | null>>
  /** Resolves to the address on the H5 site, if there is one. */
  siteAddress?: () => Promise<string>
}

/**
 * Returns what a salesperson earns when goods of this price are sold. `commission` is in percent; the result is
 * undefined without either.
 */
export const shareEarning = (price: Yuan | undefined, commission: number | undefined) =>
  price === undefined || price === '' || commission === undefined
    ? undefined
    : decimalMath.state(price).times(commission).div(100).toFixed(2)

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
const posterFields = ({ productName, price, picture = '' }: Shown) => ({
  productName,
  productPrice: price,
  productImageUrl: picture,
})

/** Shares the whole zone, recommended by a user. */
export function shareOfZone(services: Services, userId: string): ZoneShare {
  const scene = { sId: userId }
  const address = addressOf('/pages_service/goodProductsZone/shareOfAllProducts', scene)
  return {
    name: '好物专区',
    address: async () => address,
    poster: () => bindApi(directSalesApi, services).shareZonePoster(codeOf(address, scene)),
  }
}

/** Shares goods of the zone. The user earns a commission on purchases made through the link. */
export function shareOfZoneGoods(services: Services, goods: Shown, userId: string): ZoneShare {
  const scene = { id: goods.productId, sId: userId, c: 2 }
  const address = addressOf('/pages_service/goodProductsZone/shareOfDesignatedProducts', scene)
  return {
    name: goods.productName,
    address: async () => address,
    poster: () =>
      bindApi(directSalesApi, services).shareGoodsPoster({
        ...codeOf(address, scene),
        ...posterFields(goods),
      }),
  }
}

/**
 * Shares goods that a salesperson promotes. The link opens the normal goods page, with a key that identifies the
 * salesperson and the goods.
 */
export function shareOfPromotedGoods(services: Services, goods: Shown, userId: string): ZoneShare {
  const api = bindApi(directSalesApi, services)
  const scene = { id: goods.productId, salesmanId: userId, productType: 3, salesModeId: 1 }
  const page = '/pages_goods/detail'
  let key: string | undefined
  /** Creates the key on first use, and resolves to the address that `link` builds with it. */
  const addressWithKey = async (link: (key: string) => string) => {
    key ??= dataOrThrow(await api.generateShareParams({ params: sceneText(scene) }))
    return link(key)
  }
  return {
    name: goods.productName,
    address: () => addressWithKey(salesLinkOf),
    siteAddress: () => addressWithKey(goodsLinkOf),
    poster: () => api.shareGoodsPoster({ ...codeOf(page, scene), ...posterFields(goods) }),
  }
}
