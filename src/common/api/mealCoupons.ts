import type { ListPage, PagingByNo } from '../reply'
import { meal, quiet, withAvatar, withLoading } from './endpoint'
import type { Yuan } from './goods'
import type { MealBuyState } from './mealOrders'

/** The user's coupons of one restaurant. */
export interface HeldCoupons {
  shopId: string
  shopName: string
  logoUrl?: string
  shopAddress?: string
  mealTicketNum: number
  mealTicketAmount: Yuan
}

/** Coupons bought with one order. */
export interface CouponBatch {
  buyOrderNo: string
  type: MealBuyState
  shopId: string
  shopName: string
  logoUrl?: string
  shopAddress?: string
  productId: string
  mealTicketId?: string
  mealTicketPrice: Yuan
  mealTicketNum: number
  mealTicketValue: Yuan
  createTime?: string
  /** Whether the coupons can be published. */
  isExpire?: boolean
}

export interface MealUser {
  id: string
  nickName?: string
  realName?: string
  phone?: string
  avatar?: string
}

/** Coupons offered by the user. Shared coupons name their recipient. */
export interface CouponOffer {
  couponShareId: string
  couponId: string
  buyOrderNo: string
  couponNum: string
  couponLocation?: string
  couponTotal: number
  couponShareUserId?: string
  couponShareUserName?: string
  shopName: string
  price: Yuan
  shopId: string
  logoUrl?: string
}

export type CouponOfferKind = 'SHARE' | 'PUBLISH'

export interface OfferedCoupons {
  id: string
  shopName: string
  logoUrl?: string
  orderStatus: 'SUCCESS' | 'FAIL' | 'WAIT'
  couponNum: number
  price: Yuan
  couponTotal: Yuan
  couponLocation?: string
  createdTime: string
  payTime?: string
  /** The recipient. */
  userId?: string
  userName?: string
}

export const mealCouponsApi = {
  listHeldCoupons: meal<ListPage<HeldCoupons>, PagingByNo>('/pageHoldMealTicket/1', quiet),
  listCouponBatches: meal<ListPage<CouponBatch>, PagingByNo & { shopId: string }>(
    '/detailHoldMealTicketList/1',
    quiet,
  ),
  findMealUser: meal<MealUser | null, { id: string }>('/getUserInfoById/1', withLoading),
  shareCoupons: meal<null, CouponOffer>('/couponShare/1', { ...withLoading, ...withAvatar }),
  publishCoupons: meal<null, CouponOffer>('/couponPublish/1', { ...withLoading, ...withAvatar }),
  listOfferedCoupons: meal<ListPage<OfferedCoupons>, PagingByNo & { sellOrderType: CouponOfferKind }>(
    '/couponSharePage/1',
    quiet,
  ),
}
