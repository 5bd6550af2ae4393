import type { ListPage, PagingByNo } from '../reply'
import { meal, quiet } from './endpoint'
import type { Yuan } from './goods'

/** What an order is: a bill that is paid, money that is stored, coupons that are bought. */
export type MealOrderState = 'UNPAID' | 'PAID' | 'PAY_CANCEL' | 'PAY_PENDING'
export type MealBuyState = 'TO_BUY_ORDER' | 'RECHARGE_ORDER' | 'BUY_COUPON_ORDER'
/** 1 pays a bill, 2 stores money, 3 buys coupons. */
export type MealOrderType = '1' | '2' | '3'

export interface MealOrder {
  id: string
  buyOrderNo: string
  buyOrderState: MealBuyState
  payState: MealOrderState
  /** Somebody has shared these coupons with the user. */
  sellOrderNo?: string
  shopId: string
  shopName: string
  shopAvatar?: string
  logoUrl?: string
  shopAddress?: string
  productName?: string
  /** Of coupons, what one is worth. */
  price?: Yuan
  /** What is paid in money: 0 for a bill that the buyer has chosen to pay with points or coupons, before they pay too. */
  amount: Yuan
  /** The total of a bill, whatever it is paid with. Other orders do not have it. */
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
  userAvatar?: string
  payChannel?: string
  bonusPoints?: number
  consumeCouponNum?: number
  couponMealInflatedValue?: Yuan
}

export interface MealPoints {
  platformCfgId?: string
  points: number
  /** What one point is worth. */
  mealVouchersCashRate: number
}
export interface MealCoupons {
  platformCfgId?: string
  mealCouponPrice: number
  mealCouponNum: number
}

/** Pays from what the user has at the restaurant. */
export interface UnifiedPayment {
  orderNo: string
  payChannel: number
  /** Of money that is stored there: his pay password as MD5. */
  payPwd?: string
  bonusPoints?: number
  consumeCouponNum?: number
  couponMealInflatedValue?: number
  platformCfgId?: string
}

type ShopId = { shopId: string }

/** Orders of restaurants, and what pays for them. */
export const mealOrdersApi = {
  /** Gives the order's number. */
  mealCreateBuyOrder: meal<string, NewMealOrder>('/createBuyOrder/1'),
  listMealOrders: meal<
    ListPage<MealOrder>,
    PagingByNo & { buyOrderState: MealBuyState; payState?: string; payChannel?: string }
  >('/pageBuyOrder/1', { quiet: true, userFields: ({ id }) => ({ userId: id }) }),
  getMealOrder: meal<MealOrder | null, { buyOrderNo: string }>('/detailBuyOrder/1', quiet),
  /** The same where money hangs on the answer: when none comes, a notice says so. */
  findMealOrder: meal<MealOrder | null, { buyOrderNo: string }>('/detailBuyOrder/1'),
  /** Gives something once the order has been cancelled. */
  cancelMealOrder: meal<unknown, { typeOrderNo: string }>('/cancelPay/1'),

  listMealChannels: meal<{ code: number; name: string }[], { type: MealOrderType }>(
    '/queryPayChannel/1',
    quiet,
  ),
  mealBalance: meal<Yuan, ShopId>('/queryUserBalance/1', quiet),
  mealPoints: meal<MealPoints | null, ShopId>('/queryUserPoints/1', quiet),
  mealGoodsBalance: meal<Yuan, ShopId>('/queryPaymentBalance/1', quiet),
  mealCoupons: meal<MealCoupons | null, ShopId>('/queryUserVoucher/1', quiet),

  createMealPayment: meal<
    { orderNo: string } | null,
    { amount: Yuan; orderType: MealOrderType; typeOrderNo: string; payChannel: number }
  >('/cretePayOrder/1'),
  startMealPayment: meal<Record<string, unknown> | null, { orderNo: string }>('/placeAnPayOrder/1'),
  /** 1 not yet, 2 paid, 3 failed. */
  getMealPayment: meal<{ payState: 1 | 2 | 3 } | null, { orderNo: string }>('/queryPayOrderInfo/1'),
  payMealOrder: meal<unknown, UnifiedPayment>('/unifiedOrder/1'),
}
