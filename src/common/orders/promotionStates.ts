import type { CodeTable } from './states'

/** States of orders in the promotion market, and of units shipped from its store. */
export const promotionStates: CodeTable = {
  1: '待发货',
  2: '待收货',
  3: '已完成',
  4: '退款申请中',
  5: '待退款',
  6: '已退款',
}
/** The same for the banner of the order page. */
export const promotionBannerStates: CodeTable = { ...promotionStates, 5: '退款中' }
