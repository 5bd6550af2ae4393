import type { AddressRecord } from '../api/address'
import { bindApi } from '../api/endpoint'
import { orderRecordApi } from '../api/orderRecords'
import type { Yuan } from '../api/goods'
import { ordersApi, type MemberOrder } from '../api/orders'
import { purchaseOrdersApi } from '../api/purchaseOrders'
import { quickSalesApi, type QuickOrderDetail, type QuickSale } from '../api/quickSales'
import { fingerprintOf } from '../fingerprint'
import { regionText } from '../places/regionText'
import { isTooOld } from '../sending/recordTimes'
import { resultAmong } from '../sending/resultAmong'
import { readRecords, recentRecords, SearchFailure } from '../sending/searchRecords'
import { isSeenOrder, unconfirmedOf } from '../sending/sentRequests'
import type { FoundResult, SentRequest } from '../sending/types'
import type { Services } from '../services'
import { idsOf, orderKinds, type OrderWith } from './order'
import { orderOfList } from './replies/memberOrders'
import { orderOfPurchase, purchaseState } from './replies/purchases'
import { orderStates } from './states'

/** What an order can be recognised by in the buyer's records. */
export interface OrderTrace {
  /** Names, specifications and quantities. Lists of orders contain no ids of goods. */
  goods: string
  pieces: number
  /** The amount with its unit, for questions to the buyer. */
  total: string
}

interface OrderedGoods {
  productName: string
  groupName?: string
  quantity: number
}
const goodsText = (lines: OrderedGoods[]) =>
  lines
    .map(({ productName, groupName = '', quantity }) => `${productName} ${groupName} ×${quantity}`)
    .sort()
    .join()
const piecesOf = (lines: OrderedGoods[]) => lines.reduce((sum, { quantity }) => sum + quantity, 0)

export const orderTrace = (lines: OrderedGoods[], total: string): OrderTrace => ({
  goods: goodsText(lines),
  pieces: piecesOf(lines),
  total,
})
/** Names an order in questions to the buyer. */
export const nameOfOrder = ({ total }: Pick<OrderTrace, 'total'>) => `${total}的订单`
/** An order of the same goods repeats an earlier one, with any remark, address, coupon or payment channel. */
export const subjectOfOrder = ({ goods }: OrderTrace) => goods

type Found = FoundResult<{ order_num: string }>
type Sent = SentRequest<OrderTrace>

const isRefunded = (code: number | undefined) => code === orderStates.refunded
/** A refunded order has taken nothing, so the buyer may want to order again. */
const stateOf = (code: number | undefined): Found['state'] =>
  code === orderStates.toPay ? 'unpaid' : isRefunded(code) ? 'closed' : undefined

/** An order with the same goods, and the time that its record contains. */
interface Candidate extends Found {
  time: string | undefined
}
function latestOrder(sent: Sent, candidates: Candidate[]): Found | undefined {
  if (sent.record) {
    const placed = candidates.find(({ data }) => data.order_num === sent.record?.ordernum)
    return placed && { ...placed, isUncertain: false }
  }
  const latest = (orders: Candidate[]) =>
    resultAmong(sent, orders, { timeOf: ({ time }) => time, ordernumOf: ({ data }) => data.order_num })
  const isRenamed = ({ isUncertain }: Candidate) => isUncertain === true
  const equal = candidates.filter((order) => !isRenamed(order))
  const found =
    latest(equal.filter((order) => !isSeenOrder(sent, order))) ??
    latest(equal) ??
    latest(candidates.filter(isRenamed))
  if (!found) return undefined
  const { row, isUncertain, recordedAt } = found
  return { ...row, isUncertain: isUncertain || isRenamed(row), recordedAt }
}
/** Names an order that may be another one. Orders paid with vouchers have no amount. */
const recordNameOf = (amount: Yuan) => (Number(amount) ? nameOfOrder({ total: `¥${amount}` }) : undefined)

/**
 * Whether an order has the goods of a trace. The seller may have renamed them in the meantime: then only the number of
 * pieces is the same, and the buyer has to decide.
 */
const matchWith = (trace: OrderTrace) => (lines: OrderedGoods[]) => {
  const isUncertain = goodsText(lines) !== trace.goods
  return isUncertain && piecesOf(lines) !== trace.pieces ? undefined : { isUncertain }
}

const maxPages = 3

/** The kind of all requests whose results are in the buyer's list of orders. */
export const memberOrderKind = 'order'

/** Finds an order in the buyer's list of orders. */
export async function findMemberOrder(services: Services, sent: Sent): Promise<Found | undefined> {
  const matchOf = matchWith(sent.trace)
  const api = bindApi(ordersApi, services)
  const entries: MemberOrder[] = []
  let cursor: { lastOrderId: string; comparator?: string } = { lastOrderId: '' }
  for (let pageNo = 1; pageNo <= maxPages; pageNo++) {
    const filters = { status: '', refund: 0, isPubGoods: '', goodsName: '' } as const
    const page = await readRecords(api.listYmOrderNew({ pageNo, pageSize: 10, ...filters, ...cursor }))
    const { list, hasNextPage, lastOrderId = '', comparator } = page ?? {}
    entries.push(...(list ?? []))
    if (!hasNextPage) break
    cursor = { lastOrderId, comparator }
  }
  const candidates: Candidate[] = []
  // A paid order has one entry per shop.
  for (const number of new Set(entries.map(({ orderNumber }) => orderNumber))) {
    const orders = entries.filter(({ orderNumber }) => orderNumber === number).map(orderOfList)
    const shops = orders.flatMap((order) => order.shops)
    const match = matchOf(shops.flatMap(({ lines }) => lines))
    if (!match) continue
    // An order counts as refunded only if all of its shops have refunded it.
    const {
      isPubGoods: isSharedGoods,
      orderStatus,
      totalAmount,
    } = orders.find(({ orderStatus }) => !isRefunded(orderStatus)) ?? orders[0]!
    const detail = await readRecords(api.orderUserDetails({ orderId: idsOf({ shops }), isSharedGoods }))
    if (!detail) continue
    if (isTooOld(sent, detail.createTime)) break
    candidates.push({
      data: { order_num: number },
      state: stateOf(orderStatus),
      ...match,
      recordName: recordNameOf(totalAmount),
      time: detail.createTime,
    })
  }
  return latestOrder(sent, candidates)
}

/**
 * Returns the request that has placed an order, if its outcome is still open. Called before the buyer cancels the
 * order: afterwards, the list no longer contains it, and the request would be looked up in vain.
 */
export async function findRequestOf(
  services: Services,
  { shops, orderNumber }: Pick<OrderWith<'orderNumber'>, 'shops' | 'orderNumber'>,
) {
  const goods = goodsText(shops.flatMap(({ lines }) => lines))
  const requests = unconfirmedOf<OrderTrace>(memberOrderKind).filter(({ trace }) => trace.goods === goods)
  try {
    for (const sent of requests) {
      // The buyer may have opened the order before cancelling it.
      const found = await findMemberOrder(services, { ...sent, seenOrders: [] })
      if (found?.data.order_num === orderNumber && !found.isUncertain) return sent
    }
  } catch (error) {
    if (!(error instanceof SearchFailure)) throw error
  }
  return undefined
}

/** Finds a franchise store's purchase. */
export async function findPurchase(services: Services, sent: Sent): Promise<Found | undefined> {
  const api = bindApi({ ...purchaseOrdersApi, ...orderRecordApi }, services)
  const matchOf = matchWith(sent.trace)
  const purchases = await recentRecords(
    sent,
    (pageNo) => api.appPurchaseOrderList({ pageNo, pageSize: 10, shippingState: '', options: '' }),
    ({ createTime }) => createTime,
  )
  const candidates: Candidate[] = []
  for (const purchase of purchases) {
    const { orderId: id, shops, totalAmount } = orderOfPurchase(purchase)
    const match = matchOf(shops.flatMap(({ lines }) => lines))
    if (!match) continue
    // The list does not contain the number used for payment.
    const record = await readRecords(api.queryOrderDetail({ id, isSharedGoods: orderKinds.purchase }))
    if (!record) continue
    const data = { order_num: record.orderMainNumber }
    const recordName = recordNameOf(totalAmount)
    candidates.push({
      data,
      state: stateOf(purchaseState(purchase)),
      ...match,
      recordName,
      time: purchase.createTime,
    })
  }
  return latestOrder(sent, candidates)
}

export interface DirectOrderTrace extends OrderTrace {
  /** Returned by `detailsFingerprint`. */
  details: string
}
type Recipient = Pick<AddressRecord, 'name' | 'phone' | 'province' | 'city' | 'county' | 'detailed'>
/**
 * Fingerprint of the remark and delivery address, to tell orders of the same goods apart. Goods that are picked up have
 * no address.
 */
export const detailsFingerprint = (remark: string, address: Recipient | undefined) =>
  fingerprintOf([remark, address && [address.name, address.phone, regionText(address), address.detailed]])

/**
 * Finds an order of goods sold directly by their maker. These records have no order time. A paid order counts only if
 * it was paid after the request. An unpaid one with another remark or address may be older, so the buyer decides.
 */
export async function findDirectOrder(
  services: Services,
  sent: SentRequest<DirectOrderTrace>,
): Promise<Found | undefined> {
  const api = bindApi(quickSalesApi, services)
  const sales = await readRecords(api.listBought({ pageNo: 1, pageSize: 10, keyword: '', orderStatus: -1 }))
  const resultOf = ({ mainOrderNumber, orderStatus, totalAmount }: QuickSale): Found => ({
    data: { order_num: mainOrderNumber },
    state: stateOf(orderStatus),
    recordName: recordNameOf(totalAmount),
  })
  if (sent.record) {
    const sale = sales?.find(({ mainOrderNumber }) => mainOrderNumber === sent.record?.ordernum)
    return sale && resultOf(sale)
  }

  const { trace } = sent
  const isGoods = ({ productName, productDetailGroupName, productQuantity }: QuickSale) =>
    goodsText([{ productName, groupName: productDetailGroupName, quantity: productQuantity }]) === trace.goods
  const paid: Candidate[] = []
  for (const sale of sales?.filter(isGoods) ?? []) {
    const result = resultOf(sale)
    const detail = await readRecords(api.querySale({ orderNumber: sale.orderNumber }))
    if (!detail) return { ...result, isUncertain: true }
    if (result.state === 'unpaid')
      return { ...result, isUncertain: fingerprintOfSale(detail) !== trace.details }
    paid.push({ ...result, time: detail.payTime })
  }
  return latestOrder(sent, paid)
}

function fingerprintOfSale(detail: QuickOrderDetail) {
  const address = {
    name: detail.addresseeName,
    phone: detail.addresseePhone,
    province: detail.addresseeProvince,
    city: detail.addresseeCity,
    county: detail.addresseeDistrict,
    detailed: detail.addresseeDetailedAddress,
  }
  return detailsFingerprint(detail.remark, detail.distributionMode === 1 ? undefined : address)
}
