import type { ListPage, PagingByNo } from '../reply'
import { meal } from './endpoint'

/** Restaurants that sell meal coupons. */
export const mealCouponApi = {
  mealQueryShop: meal<unknown, { id: string }>('/queryShop/1'),
  mealPageShopDishes: meal<ListPage<unknown>, PagingByNo & { shopId: string }>('/pageShopDishes/1'),
  /** Adds a restaurant to the user's favourites (`deleted` 0) or takes it out (1). */
  mealCollection: meal<unknown, { shopId: string; deleted: 0 | 1 }>('/collection/1'),
  /** Gives the order's number. */
  mealCreateBuyOrder: meal<string, object>('/createBuyOrder/1'),
  mealGetProductByShopId: meal<
    { id: string; shopId: string; shopName: string; name: string; price: number | string } | null,
    { id: string }
  >('/getProductByShopId/1'),
}
