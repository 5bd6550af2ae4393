import { addressOf } from '@/kit'

/** Goods in lists. Each server fills different fields. */
export interface GoodsCardItem {
  id: string
  /** Id of the goods when `id` is that of the list entry. */
  productId?: string | null
  name?: string
  /** Set for entries whose name is in `productName`. */
  productIdOne?: string | null
  productName?: string
  image_url?: string | null
  product_image_url?: string | null
  imageUrl?: string | null
  price?: number | string | null
  realSales?: number | null
  /** 0: not on sale yet. */
  can_buy?: number
  salesModeId?: number | null
  /** An empty text counts as 0. */
  productType?: number | string | null
}

/** What a list already knows about goods. The goods page shows it until the details have loaded. */
export interface GoodsPreview {
  picture?: string | null
  name?: string
  price?: number | string | null
  productType?: number | string | null
}

export const goodsImage = (goods: GoodsCardItem) =>
  goods.image_url || goods.product_image_url || goods.imageUrl

export const goodsName = (goods: GoodsCardItem) => (goods.productIdOne ? goods.productName : goods.name) ?? ''

/** Whether goods of this type are paid with pick-up vouchers, so that their price is not in money. */
export const costsVouchers = (productType: GoodsPreview['productType']) => Number(productType) === 1

export const isVoucherGoods = ({ salesModeId, productType }: GoodsCardItem) =>
  salesModeId === 4 && Number(productType) === 1

/** Address of the goods page. Goods from a shop's own lists are bought from that shop. */
export function goodsAddress(goods: GoodsCardItem, { ofShop = false } = {}) {
  const productType = [0, 1].find((type) => type === Number(goods.productType ?? NaN))
  return addressOf('/pages_goods/detail', {
    id: goods.productId || goods.id,
    salesModeId: goods.salesModeId || 'null',
    productType: productType ?? 'null',
    goodsType: ofShop && productType === 0 ? 1 : undefined,
  })
}

/** Whether a price is known. Goods for 0 can be bought, so 0 is a price too. */
export const hasPrice = (price: number | string | null | undefined) => price != null && price !== ''
