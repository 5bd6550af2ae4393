/** Texts for codes of the restaurants' servers. Unknown codes are shown as they are. */
const texts: Record<string, string> = {
  // Income
  GET_INCOME: '获得收入',
  BUY_MEAL_COUPON: '购买餐券',
  WITHDRAW: '收入提现',
  REVOCATION: '财务撤销充值',
  // Stored money
  RECHARGE: '储蓄卡充值',
  PAYMENT: '储蓄卡支付',
  // Points
  BUY_ORDER_CONSUME: '买单消费',
  GET_POINTS_TRANSFER: '转让获赠用餐券',
  GET_POINTS_SHARE: '分享获赠用餐券',
  // Withdrawals
  REVIEW: '待审核',
  AWAIT_SETTLE: '待结算',
  HAS_SETTLE: '已到账',
  POSTPONE_SETTLE: '暂缓结算',
  REFUSE: '驳回',
}
export const recordText = (code: string) => texts[code] ?? code

/** Amounts with these codes get a plus sign. */
export const isGain = (code: string) => code === 'GET_INCOME' || code === 'RECHARGE'

/** Without fractions of a second. */
export const recordTime = (time = '') => time.replace(/\..*$/, '')
