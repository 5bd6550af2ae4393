import type { ListPage, PagingByNo } from '../reply'
import type { PayoutCard } from './bankCards'
import { meal, quiet, withLoading } from './endpoint'
import type { Yuan } from './goods'

export interface MealSums {
  accountAllAmount?: Yuan
  /** Earned with coupons. Can be withdrawn. */
  paymentAllAmount?: Yuan
  /** Deposited at restaurants. */
  depositAllAmount?: Yuan
  paymentAllPoints?: number
}

/** Income or expense. Entries of the points history have `points` instead of `amount`. */
export interface MealRecord {
  id: string
  shopName: string
  type: string
  amount?: Yuan
  points?: number
  createdTime?: string
}

export interface MealWithdrawal {
  id: string
  shopName: string
  /** REVIEW, AWAIT_SETTLE, HAS_SETTLE, POSTPONE_SETTLE or REFUSE. */
  status: string
  createdTime?: string
  /** When the money arrived. */
  updatedTime?: string
  /** Reason for a refusal. */
  remark?: string
  withdrawPaymentAmount: Yuan
}

/** The user's balance at one restaurant. */
export interface MealShopBalance {
  id: string
  shopId: string
  shopName: string
  paymentAmount: Yuan
  depositAmount: Yuan
}

export interface MealWithdrawalRequest extends Pick<PayoutCard, 'idCardNo' | 'realName' | 'branch'> {
  securityPassword: string
  withdrawPaymentAmount: number | string
  incomeBankName: string
  incomeBankCard: string
  shopId: string
  shopName: string
}

/** A bank transfer to a restaurant, as reported by its sender. */
export interface MealTransfer {
  incomeBankCard?: string
  shopId: string
  shopName?: string
  prestorePerson: string
  prestoreTime: string
  prestoreAmount: string
  incomeAmount: string
  /** Picture URLs, joined by commas. */
  incomeCertify: string
  buyOrderState: 'BUY_COUPON_ORDER'
}

export interface MealTransferRecord {
  id: string
  status: string
  shopName: string
  shopLogoUrl?: string
  prestorePerson: string
  incomeAmount: Yuan
  createdTime: string
  middleAuditRemark?: string
  financeAuditRemark?: string
}

interface SetPassword {
  type: 'SET_PASSWORD'
}

/** The user's balances, bank card and payment password for restaurants. */
export const mealAccountApi = {
  mealSums: meal<MealSums | null>('/uAccountAmount/1', quiet),
  listMealIncome: meal<ListPage<MealRecord>, PagingByNo>('/pagePaymentDetail/1', quiet),
  listMealDeposits: meal<ListPage<MealRecord>, PagingByNo & { type: 'RECHARGE' | 'PAYMENT' }>(
    '/pageDepositAmountDetail/1',
    quiet,
  ),
  /** `type`: 0 spent, 1 received. */
  listMealPoints: meal<ListPage<MealRecord>, PagingByNo & { type: number }>('/pageMealCouponDetail/1', quiet),
  listMealWithdrawals: meal<ListPage<MealWithdrawal>, PagingByNo>('/pageUCanWithdrawAmount/1', quiet),
  listMealBalances: meal<ListPage<MealShopBalance>, PagingByNo>('/pageCanWithdrawAmount/1', quiet),
  withdrawMealIncome: meal<null, MealWithdrawalRequest>('/uCanWithdrawAmountCommit/1', withLoading),

  hasMealPassword: meal<{ payPwdFlag?: boolean } | null>('/getSecurePassword/1', quiet),
  /** Like `hasMealPassword`, for buttons: covers the page and shows failures. */
  checkMealPassword: meal<{ payPwdFlag?: boolean } | null>('/getSecurePassword/1', withLoading),
  sendMealCode: meal<null, SetPassword & { phone: string }>('/sendSms/1'),
  setMealPassword: meal<
    null,
    SetPassword & { payPwd: string; payPwdSure: string; phone: string; code: string }
  >('/setSecurePassword/1', withLoading),
  mealBankCard: meal<PayoutCard | null>('/queryUserBankCardInfo/1', quiet),
  checkMealBankCard: meal<PayoutCard | null>('/queryUserBankCardInfo/1', withLoading),
  bindMealBankCard: meal<null, PayoutCard & { payPwd: string }>('/userBankBind/1', withLoading),

  /** Returns the token and key for uploading a picture. */
  mealUploadToken: meal<{ token: string; key: string } | null>('/getQiNiuToken/1'),
  reportMealTransfer: meal<null, MealTransfer>('/urecharge/1'),
  listMealTransfers: meal<ListPage<MealTransferRecord>, PagingByNo>('/appPageURecharge/1', quiet),
}
