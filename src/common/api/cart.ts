import { mall, mall2, mallOnce } from './endpoint'
import type { Yuan } from './goods'
import { openPaths } from './openPaths'

/**
 * Whether a line can be bought: 0 not yet, 1 yes, 2 expired, 3 off the shelf, 4 discontinued, 5 sold out. Purchase
 * carts also use 6: fewer in stock than the line's quantity.
 */
export type CanBuy = 0 | 1 | 2 | 3 | 4 | 5 | 6

export interface CartLine {
  /** The specification's id, sent back as `repositoryId`. */
  id: string
  product_id: string
  image_url: string
  product_name: string
  product_detail_group_name: string
  price: Yuan
  /** Quantity in the cart. */
  count: number
  /** The shop's stock. */
  kcount: number
  canBuy: CanBuy
  is_one: 1 | 2
}

export interface CartShop {
  shop_id: string
  name: string
  products: CartLine[]
}

/** Lines to remove from the cart. */
export type CartRemoval = { repositoryId: string; count: number }[]

type Owner = { userId: string }

export const cartApi = {
  getCartGoods: mall2<CartShop[] | null, Owner & { selectedGids: '' }>('/api/shopcart/getCartGoods'),
  /** The number of lines, for the badge. */
  getCartCount: mall<number, Owner>(openPaths.cart.getCartCount),
  addCartGoods: mallOnce<null, Owner & { repositoryId: string; count: number }>(openPaths.cart.addCartGoods),
  modifyCartGoodsCount: mall<null, Owner & { repositoryId: string; beforeCount: number; afterCount: number }>(
    '/api/shopcart/modifyCartGoodsCount',
  ),
  /** `repositoryInfo` is a `CartRemoval` as JSON. */
  removeCartGoods: mall<null, Owner & { repositoryInfo: string }>(openPaths.cart.removeCartGoods),
}
