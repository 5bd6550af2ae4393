import type { ListPage, PagingByNo } from '../reply'
import { meal, quiet, withAvatar } from './endpoint'
import type { Yuan } from './goods'

export type MealOrderState = 'UNPAID' | 'PAID' | 'PAY_CANCEL' | 'PAY_PENDING'
/** The kind of an order: a bill, a deposit, or a purchase of coupons. */
export type MealBuyState = 'TO_BUY_ORDER' | 'RECHARGE_ORDER' | 'BUY_COUPON_ORDER'
/** 1 bill, 2 deposit, 3 purchase of coupons. */
export type MealOrderType = '1' | '2' | '3'

/** An order. Its type is that of the page or list that requests it. */
export interface MealOrder {
  id: string
  buyOrderNo: string
  payState: MealOrderState
  /** Set when the coupons were shared by another user. */
  sellOrderNo?: string
  shopId: string
  shopName: string
  shopAvatar?: string
  logoUrl?: string
  shopAddress?: string
  productName?: string
  /** The value of one coupon. */
  price?: Yuan
  /** The part paid in money. 0 for a bill with points or coupons selected, even before it is paid. */
  amount: Yuan
  /** The total of a bill, however it is paid. Missing for other orders. */
  orderAmount?: Yuan
  bonusPoints?: number
  consumeCouponNum?: number
  buyCouponNum?: number
  buyCouponTotal?: Yuan
  payChannel?: string
  createdTime: string
  payTime?: string
  expireTime?: string
  notes?: string
}

export interface NewMealOrder {
  shopId: string
  shopName?: string
  buyOrderState: MealBuyState
  productId?: string
  productName?: string
  price?: Yuan
  orderAmount: Yuan
  amount: Yuan
  payChannel?: string
  bonusPoints?: number
  consumeCouponNum?: number
  couponMealInflatedValue?: Yuan
}

export interface NewMealPayment {
  amount: Yuan
  orderType: MealOrderType
  /** The order's number. */
  typeOrderNo: string
  payChannel: number
}

export interface MealPoints {
  platformCfgId?: string
  points: number
  /** Value of one point. */
  mealVouchersCashRate: number
}
export interface MealCoupons {
  platformCfgId?: string
  mealCouponPrice: number
  mealCouponNum: number
}

/** Pays from the user's balance, points or coupons at the restaurant. */
export interface UnifiedPayment {
  orderNo: string
  payChannel: number
  /** MD5 of the payment password. Required when paying from a deposit. */
  payPwd?: string
  bonusPoints?: number
  consumeCouponNum?: number
  couponMealInflatedValue?: number
  platformCfgId?: string
}

type ShopId = { shopId: string }

/** Restaurant orders and their payment. */
export const mealOrdersApi = {
  /** Returns the order number. */
  mealCreateBuyOrder: meal<string, NewMealOrder>('/createBuyOrder/1', withAvatar),
  listMealOrders: meal<
    ListPage<MealOrder>,
    PagingByNo & { buyOrderState: MealBuyState; payState?: string; payChannel?: string }
  >('/pageBuyOrder/1', { quiet: true, userFields: ({ id }) => ({ userId: id }) }),
  getMealOrder: meal<MealOrder | null, { buyOrderNo: string }>('/detailBuyOrder/1', quiet),
  /** Like `getMealOrder`, but a missing response shows an error toast. */
  findMealOrder: meal<MealOrder | null, { buyOrderNo: string }>('/detailBuyOrder/1'),
  /** Returns data only when the order has been cancelled. */
  cancelMealOrder: meal<unknown, { typeOrderNo: string }>('/cancelPay/1'),

  listMealChannels: meal<{ code: number; name: string }[], { type: MealOrderType }>(
    '/queryPayChannel/1',
    quiet,
  ),
  mealBalance: meal<Yuan, ShopId>('/queryUserBalance/1', quiet),
  mealPoints: meal<MealPoints | null, ShopId>('/queryUserPoints/1', quiet),
  mealGoodsBalance: meal<Yuan, ShopId>('/queryPaymentBalance/1', quiet),
  mealCoupons: meal<MealCoupons | null, ShopId>('/queryUserVoucher/1', quiet),

  createMealPayment: meal<{ orderNo: string } | null, NewMealPayment>('/cretePayOrder/1'),
  startMealPayment: meal<Record<string, unknown> | null, { orderNo: string }>('/placeAnPayOrder/1'),
  /** 1 pending, 2 paid, 3 failed. */
  getMealPayment: meal<{ payState: 1 | 2 | 3 } | null, { orderNo: string }>('/queryPayOrderInfo/1'),
  payMealOrder: meal<unknown, UnifiedPayment>('/unifiedOrder/1'),
}
