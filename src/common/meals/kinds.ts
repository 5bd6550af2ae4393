import type { MealBuyState, MealOrder, MealOrderType } from '../api/mealOrders'

interface MealOrderKind {
  type: MealOrderType
  state: MealBuyState
  /** Folder of its pages: the list, and the details below it. */
  folder: string
  tag: string
  /** Shown before a payment that cannot be undone. */
  warning: string
}

const warning = (what: string) => `${what}支付一旦提交，将不能撤销，是否确认继续支付？`

/** What users can pay for at a restaurant: codes of the orders' types. */
export const mealTypes = { bill: '1', deposit: '2', coupons: '3' } as const

/** The same with their texts and pages. */
export const mealKinds: Record<MealOrderType, MealOrderKind> = {
  1: { type: '1', state: 'TO_BUY_ORDER', folder: 'buyOrder', tag: '消费', warning: warning('买单订单') },
  2: { type: '2', state: 'RECHARGE_ORDER', folder: 'rechargeorder', tag: '储值', warning: warning('储值') },
  3: {
    type: '3',
    state: 'BUY_COUPON_ORDER',
    folder: 'mealRollBuyOrder',
    tag: '购买餐券',
    warning: warning('餐券购买'),
  },
}

export const mealListPage = (type: MealOrderType) => `/pages_meal_coupon/${mealKinds[type].folder}/index`
export const mealDetailsPage = (type: MealOrderType) =>
  `/pages_meal_coupon/${mealKinds[type].folder}/details/index`

/** Payment channels by the codes that orders contain. */
export const payNumEnums: Record<number, string> = {
  1: 'WX',
  2: 'ALI_PAY',
  3: 'UNION_PAY',
  4: 'PAYMENT',
  5: 'INTEGRAL_PAY',
  6: 'BALANCE_PAY',
  7: 'PAY_FOR_THE_GOODS',
  8: 'COUPON_PAY',
}
const payEnums: Record<string, string> = {
  WX: '微信',
  ALI_PAY: '支付宝',
  UNION_PAY: '云闪付',
  PAYMENT: '货款支付',
  INTEGRAL_PAY: '用餐券(积分)支付',
  BALANCE_PAY: '余额支付',
  PAY_FOR_THE_GOODS: '凭证货款支付',
  COUPON_PAY: '餐券支付',
}
export const channelText = ({ payChannel }: Pick<MealOrder, 'payChannel'>) =>
  payEnums[payChannel ?? ''] || payChannel || '--'

export const mealOrderStates: Record<string, string> = {
  UNPAID: '待支付',
  PAID: '支付成功',
  PAY_CANCEL: '已取消',
  PAY_PENDING: '支付待审核',
}
