import type { CartRemoval } from '../api/cart'
import type { Yuan } from '../api/goods'

/** A line of the goods selected for an order. */
export interface OrderSkuLine {
  /** Id of the specification; for a flash sale, of the sale item. */
  goodsid: string
  /** Id of the goods. */
  id: string
  img: string
  tit: string
  /** Name of the specification; flash sales use `gui`. */
  g?: string
  gui?: string
  price: Yuan
  /** Selected quantity, limited by the stock in `count`. */
  skuNum: number
  count: number
  /** 1 for goods bought through a "one" offer. */
  is_one: 1 | 2
  /** 1 pick-up at the shop, 2 parcel, 3 courier within the city; several are joined by commas. */
  delivery_type: string | number
  /** Minimum quantity for a franchise store. */
  buyMinQuantity?: number
  /** Only for goods of the service zone. */
  postage?: Yuan
  /** No longer in the cart when the order was about to be placed. */
  isMissingInCart?: boolean
}

/** The selected goods of one shop. */
export interface OrderSkuShop {
  shop_id: string
  name: string
  /** Where goods are collected. */
  address: string
  /** 1 when its goods can be paid with vouchers in an order of their own. */
  core?: number
  arr: OrderSkuLine[]
}

/**
 * The goods selected for an order. Pages store them under `skuData` before they open the order confirmation, which
 * reads them there and saves changed quantities.
 */
export interface OrderSkuData {
  /** 1 for a single line of one shop, 2 for lines from a cart. */
  type: 1 | 2
  skuData: OrderSkuShop[]
  /** 0 ordinary goods, 1 for pick-up vouchers, 2 in a flash sale, 3 sold directly. */
  productType?: number | string
  /** The kind of sale: "2" when a franchise store buys from a supplier. The route's `isPubGoods` has priority. */
  isPubGoods?: number | string
  /** Whether a franchise store is buying. */
  isFirmGood?: boolean
  buyMinQuantity?: number
  /** Whether stock and price were requested as those of shared goods. */
  isSharedGoods?: number
  /** The franchise store's cart that the goods come from, by its number in `goodsKinds`. */
  purchaseCart?: number
  /** The time frame of a flash sale. */
  activityTimeId?: string
  /** Only for goods of the service zone. */
  salesmanId?: string
  channel?: 1 | 2
  isDefaultFranchise?: boolean
  /** The order that was already placed for these goods. It closes the buy sheet, and the order page continues it. */
  ordered?: unknown
}

declare module '../stored' {
  interface Stored {
    /** The goods selected for an order. */
    skuData: OrderSkuData
    /** Lines to remove from the cart once they have been ordered. */
    removeIdData: CartRemoval
  }
}
