import type { CartRemoval } from '../api/cart'
import type { Yuan } from '../api/goods'

/** A line of the goods chosen for ordering. */
export interface OrderSkuLine {
  /** The specification, which the order is for; of a flash sale, the goods on sale. */
  goodsid: string
  /** The goods. */
  id: string
  img: string
  tit: string
  /** The specification's name; a line of a flash sale has it in `gui`. */
  g?: string
  gui?: string
  price: Yuan
  /** Pieces to order, at most `count`, which the shop has. */
  skuNum: number
  count: number
  /** 1 for goods bought through a "one" offer. */
  is_one: 1 | 2
  /** 1 pick-up at the shop, 2 parcel, 3 courier in the same city; several are joined by commas. */
  delivery_type: string | number
  /** The fewest pieces that a franchise store may buy. */
  buyMinQuantity?: number
  /** Of goods of the service zone. */
  postage?: Yuan
}

/** The chosen goods of one shop. */
export interface OrderSkuShop {
  shop_id: string
  name: string
  /** Where goods are picked up. */
  address: string
  /** 1 when its goods can be paid for with vouchers in an order of their own. */
  core?: number
  arr: OrderSkuLine[]
}

/**
 * The goods chosen for ordering. Who sends the user to confirm an order stores them under `skuData` first; the page
 * that confirms the order reads them there and keeps changed quantities in them.
 */
export interface OrderSkuData {
  /** 1 one line of one shop, 2 lines from a cart. */
  type: 1 | 2
  skuData: OrderSkuShop[]
  /** 0 ordinary goods, 1 for pick-up vouchers, 2 in a flash sale, 3 sold directly. */
  productType?: number | string
  /** The kind of sale: "2" when a franchise store buys from a supplier. The route's `isPubGoods` goes first. */
  isPubGoods?: number | string
  /** A franchise store buys. */
  isFirmGood?: boolean
  buyMinQuantity?: number
  /** The time frame of a flash sale. */
  activityTimeId?: string
  /** Of goods of the service zone. */
  salesmanId?: string
  channel?: 1 | 2
  isDefaultFranchise?: boolean
  /** The order in which they have been ordered: whoever comes upon them again goes on with it. */
  ordered?: unknown
}

declare module '../stored' {
  interface Stored {
    /** The goods chosen for an order. */
    skuData: OrderSkuData
    /** Lines that leave the cart as soon as they have been ordered. */
    removeIdData: CartRemoval
  }
}
