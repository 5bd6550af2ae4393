import { json, post } from './endpoint'
import type { Yuan } from './goods'

export interface ShopCoupon {
  /** Of the coupon, or of the one that the user holds. */
  id: string
  shopId: string
  /** 0 takes an amount off, 1 lowers the price to a part of it. */
  type: 0 | 1
  /** The amount to spend. */
  satisfy: Yuan
  /** The yuan taken off, or the tenths that are paid: 8 means 80 %. */
  offers: Yuan
  /** 1 is valid without end. */
  forever: 0 | 1
  /** "2026-05-01" */
  startDate: string
  endDate: string
  /** Of coupons to receive: 1 when none are left. */
  receiveState?: 0 | 1
  /** Of held coupons: 1 not used yet, 0 used, 3 expired. */
  activeState?: 0 | 1 | 3
}

export interface ShopCouponGroup {
  shopId: string
  shopName: string
  logoUrl: string
  coupons: ShopCoupon[]
}

export const couponsApi = {
  /** What a shop hands out. */
  getAllCoupons: post<ShopCouponGroup[] | null, { id: string }>('/api/omryCoupons/getAllCoupons', json),
  receiveCoupon: post<null, { couponId: string; userId: string }>('/api/omryCoupons/userReceive', json),
  /** What the user holds; an `activeState` of "-1" asks for all. */
  listUserCoupons: post<ShopCouponGroup[] | null, { activeState: number | string; userId: string }>(
    '/api/omryCoupons/userCoupons',
    json,
  ),
  /** Held coupons that an order may use, or those that it may not. */
  listOrderCoupons: post<
    ShopCouponGroup[] | null,
    {
      storeCoupons: { shopId: string; orderAmount: Yuan }[]
      couponQueryType: 'AVAILABLE' | 'UNAVAILABLE'
      purchaseType: 'FLASH_SALE_PRODUCT' | 'REGULAR_PRODUCT'
    }
  >('/api/user/coupons/place-order/list', json),
}
