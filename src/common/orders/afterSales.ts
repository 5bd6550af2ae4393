import type { AfterSaleRecord, AfterSaleType } from '../api/afterSales'
import { readDate } from '../dates'

/** What a buyer can do with his case. */
export type CaseMove = 'cancel' | 'escalate' | 'sendBack'

interface CaseState {
  text: string
  /** The mall looks into it. */
  isWithMall?: true
  moves?: CaseMove[]
}

/** How far a case is, by the server's code. */
export const caseStates: Record<number, CaseState | undefined> = {
  0: { text: '待审核', moves: ['cancel'] },
  1: { text: '拒绝退货退款', moves: ['cancel', 'escalate'] },
  3: { text: '待审核', isWithMall: true, moves: ['cancel'] },
  4: { text: '待退货', moves: ['cancel', 'sendBack'] },
  5: { text: '已退货' },
  6: { text: '待退款' },
  7: { text: '拒绝退货退款', moves: ['cancel', 'escalate'] },
  8: { text: '待审核', isWithMall: true, moves: ['cancel'] },
  9: { text: '同意退款' },
  10: { text: '已取消' },
  11: { text: '已关闭' },
  12: { text: '已退款' },
}

/** The state into which a move brings a case. */
export function stateAfter(move: CaseMove, state: number) {
  if (move === 'cancel') return 10
  if (move === 'sendBack') return 5
  return state === 1 ? 3 : 8
}

/** Until when the buyer has to do something, where he has to. */
export function caseDeadline(record: AfterSaleRecord) {
  if (![1, 4, 7].includes(record.status)) return undefined
  const [examined, days] =
    record.afterSaleType === 0 ? [record.refundGoodsExamineTime, 5] : [record.refundExamineTime, 1]
  const end = readDate(examined)
  end?.setDate(end.getDate() + days)
  return end?.getTime()
}

/** Where returned goods go, for as long as that matters. */
export const tellsReturnAddress = ({ afterSaleType, status }: AfterSaleRecord) =>
  afterSaleType === 0 && [4, 5, 6, 9, 12].includes(status)

/** What is given back: goods that the buyer does not have stay where they are. */
export function afterSaleTypeOf({
  orderStatus,
  wlStatus,
}: {
  orderStatus: number
  wlStatus: '0' | '1'
}): AfterSaleType {
  if (orderStatus === 3) return 1
  if (orderStatus === 5) return 0
  return wlStatus === '1' ? 1 : 0
}
