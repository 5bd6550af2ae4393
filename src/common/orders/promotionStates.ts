import type { CodeTable } from './states'

/** How far an order of the promotion market is, and units that are fetched out of its store. */
export const promotionStates: CodeTable = {
  1: '待发货',
  2: '待收货',
  3: '已完成',
  4: '退款申请中',
  5: '待退款',
  6: '已退款',
}
/** The same at the top of its own page. */
export const promotionBannerStates: CodeTable = { ...promotionStates, 5: '退款中' }
