import { addressOf } from '@/kit'

/** Goods as lists of them come: each server fills other fields. */
export interface GoodsCardItem {
  id: string
  /** The goods' own id, where `id` is that of the list's entry. */
  productId?: string | null
  name?: string
  /** Set on entries whose name is `productName`. */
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
  productType?: number | null
}

/** What somebody has seen of goods before he opens their page: it begins with that. */
export interface GoodsPreview {
  picture?: string | null
  name?: string
  price?: number | string | null
  productType?: number | string | null
}

export const goodsImage = (goods: GoodsCardItem) =>
  goods.image_url || goods.product_image_url || goods.imageUrl

export const goodsName = (goods: GoodsCardItem) => (goods.productIdOne ? goods.productName : goods.name) ?? ''

/** Whether goods of this type are paid for with pick-up vouchers: their price is none of money. */
export const costsVouchers = (productType: GoodsPreview['productType']) => Number(productType) === 1

/** Goods that are marked so. */
export const isVoucherGoods = ({ salesModeId, productType }: GoodsCardItem) =>
  salesModeId === 4 && Number(productType) === 1

/** The detail page of goods. Those of a shop's own lists are bought as goods of that shop. */
export function goodsAddress(goods: GoodsCardItem, { ofShop = false } = {}) {
  const productType = [0, 1].find((type) => type === Number(goods.productType ?? NaN))
  return addressOf('/pages_goods/detail', {
    id: goods.productId || goods.id,
    salesModeId: goods.salesModeId || 'null',
    productType: productType ?? 'null',
    goodsType: ofShop && productType === 0 ? 1 : undefined,
  })
}
