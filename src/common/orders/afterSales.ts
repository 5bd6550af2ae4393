import type { AfterSaleRecord, AfterSaleType } from '../api/afterSales'
import type { GreenAfterSale } from '../api/purchaseOrders'
import { day, readDate } from '../dates'
import { partsOf } from '../lists'
import { orderStates } from './states'

/** The type of a refund, in words. */
export const caseTypeText = (type: AfterSaleType) => (type === 0 ? '退货退款' : '仅退款')

/** What a buyer can do with an after-sales case. */
export type CaseMove = 'cancel' | 'escalate' | 'sendBack'

/** States of an after-sales case, by the server's code. */
export const afterSaleStates = {
  /** Waits for the shop. */
  toExamine: 0,
  refused: 1,
  /** The buyer has appealed the refusal to the mall. */
  withMall: 3,
  toSendBack: 4,
  sentBack: 5,
  toRefund: 6,
  /** The goods have been returned, and the shop has refused them. */
  goodsRefused: 7,
  goodsWithMall: 8,
  agreed: 9,
  cancelled: 10,
  closed: 11,
  refunded: 12,
} as const
export type AfterSaleState = (typeof afterSaleStates)[keyof typeof afterSaleStates]

interface CaseState {
  text: string
  /** The buyer's next step, or what the buyer is waiting for. */
  next: string
  /** The mall is deciding. */
  isWithMall?: true
  moves?: CaseMove[]
}

const atMall: CaseState = {
  text: '待审核',
  next: '平台正在审核，请耐心等待',
  isWithMall: true,
  moves: ['cancel'],
}
const refused: CaseState = {
  text: '拒绝退货退款',
  next: '如有异议，可以申请平台介入',
  moves: ['cancel', 'escalate'],
}

export const caseStates: Record<number, CaseState | undefined> = {
  0: { text: '待审核', next: '商家正在审核，请耐心等待', moves: ['cancel'] },
  1: refused,
  3: atMall,
  4: { text: '待退货', next: '请寄回商品，并填写物流单号', moves: ['cancel', 'sendBack'] },
  5: { text: '已退货', next: '商家收到商品并确认后，会为您退款' },
  6: { text: '待退款', next: '退款正在处理，请留意到账' },
  7: refused,
  8: atMall,
  9: { text: '同意退款', next: '退款正在处理，请留意到账' },
  10: { text: '已取消', next: '您已取消本次售后' },
  11: { text: '已关闭', next: '本次售后已经结束' },
  12: { text: '已退款', next: '您支付的金额已按原支付方式退回' },
}

/** Facts about a case that both buyers and stores see. */
export type CaseFacts = Pick<
  AfterSaleRecord,
  | 'afterSaleType'
  | 'afterSaleReasons'
  | 'afterSaleDetails'
  | 'statusReason'
  | 'credentials'
  | 'actualRefundAmount'
  | 'totalAmount'
  | 'shopName'
  | 'shopPhone'
  | 'deliveryAddr'
  | 'deliveryNo'
> & {
  /** Recipient of the returned goods, if it is not the shop. */
  receiver?: string
}

/** States of after-sales cases for green goods bought by a franchise store. Returned goods in transit have no title. */
export const greenCaseStates: Record<number, Pick<CaseState, 'text' | 'next'> | undefined> = {
  0: { text: '待审核', next: '平台正在审核，请耐心等待' },
  1: { text: '待退款', next: '退款正在处理，请留意到账' },
  2: { text: '拒绝退货退款', next: '如有异议，可以重新申请或联系客服' },
  3: { text: '同意退款', next: '您支付的金额已按原支付方式退回' },
  4: { text: '已取消', next: '本次售后已经结束' },
  5: { text: '', next: '供应商收到商品并确认后，会为您退款' },
}

/** Approved, but the goods have not been returned yet. */
export const awaitsGoods = ({ status, afterSaleType, deliveryNo }: GreenAfterSale) =>
  status === 1 && afterSaleType === 0 && !deliveryNo

/** Whether to show the supplier's return address. */
export const tellsSupplierAddress = (sale: GreenAfterSale) =>
  sale.afterSaleType === 0 && (awaitsGoods(sale) || [0, 4, 5, 6, 9, 12].includes(sale.status))

export const factsOfGreenCase = (sale: GreenAfterSale): CaseFacts => ({
  afterSaleType: sale.afterSaleType,
  afterSaleReasons: sale.reason,
  afterSaleDetails: sale.reasonDescribe,
  statusReason: sale.statusReason ?? null,
  credentials: partsOf(sale.voucher),
  actualRefundAmount: sale.refundAmount,
  totalAmount: sale.totalAmount,
  shopName: sale.supplierName,
  receiver: sale.consigneeName,
  shopPhone: sale.consigneePhone,
  deliveryAddr: sale.consigneeAddr,
  deliveryNo: sale.deliveryNo ?? null,
})

/** The state of a case after one of the buyer's actions. */
export function stateAfter(move: CaseMove, state: number) {
  if (move === 'cancel') return afterSaleStates.cancelled
  if (move === 'sendBack') return afterSaleStates.sentBack
  return state === afterSaleStates.refused ? afterSaleStates.withMall : afterSaleStates.goodsWithMall
}

const waitingForBuyer: number[] = [
  afterSaleStates.refused,
  afterSaleStates.toSendBack,
  afterSaleStates.goodsRefused,
]

/** The buyer's deadline, or undefined when there is none. */
export function caseDeadline(record: AfterSaleRecord) {
  if (!waitingForBuyer.includes(record.status)) return undefined
  const [examined, days] =
    record.afterSaleType === 0 ? [record.refundGoodsExamineTime, 5] : [record.refundExamineTime, 1]
  const start = readDate(examined)
  return start && start.getTime() + days * day
}

/** States from the shop's approval on. */
const agreedStates: number[] = [
  afterSaleStates.toSendBack,
  afterSaleStates.sentBack,
  afterSaleStates.toRefund,
  afterSaleStates.agreed,
  afterSaleStates.refunded,
]

/** Whether to show the shop's return address. */
export const tellsReturnAddress = ({ afterSaleType, status }: AfterSaleRecord) =>
  afterSaleType === 0 && agreedStates.includes(status)

/** Goods that the buyer has not received cannot be returned. */
export function afterSaleTypeOf({
  orderStatus,
  wlStatus,
}: {
  orderStatus: number
  wlStatus: '0' | '1'
}): AfterSaleType {
  if (orderStatus === orderStates.toShip) return 1
  if (orderStatus === orderStates.received) return 0
  return wlStatus === '1' ? 1 : 0
}
