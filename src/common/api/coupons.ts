import { json, post } from './endpoint'

export const couponsApi = {
  /** A shop's coupons. */
  getAllCoupons: post<unknown[], { id: string }>('/api/omryCoupons/getAllCoupons', json),
  listUserCoupons: post<unknown[], { activeState: number | string; userId: string }>(
    '/api/omryCoupons/userCoupons',
    json,
  ),
  receiveCoupon: post<unknown, { couponId: string; userId: string }>('/api/omryCoupons/userReceive', json),
}
