import { bindApi } from '../api/endpoint'
import { orderRecordApi } from '../api/orderRecords'
import { ordersApi, type MemberOrder } from '../api/orders'
import { purchaseOrdersApi } from '../api/purchaseOrders'
import { quickSalesApi, type QuickSale } from '../api/quickSales'
import type { FoundResult } from '../sending/sendOnce'
import { isSince, readRecords, recordsSince } from '../sending/searchRecords'
import type { UnconfirmedRequest } from '../sending/unconfirmed'
import type { Services } from '../services'
import { idsOf, orderKinds } from './order'
import { orderOfList } from './replies/memberOrders'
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
export const nameOfOrder = ({ total }: OrderTrace) => `${total}的订单`

type Found = FoundResult<{ order_num: string }>
type Sent = UnconfirmedRequest<OrderTrace>

const stateOf = (code: number | undefined): Found['state'] =>
  code === orderStates.toPay ? 'unpaid' : code === orderStates.refunded ? 'closed' : undefined

/**
 * Whether an order has the goods of a trace. The seller may have renamed them in the meantime: then only the number of
 * pieces is the same, and the buyer has to decide.
 */
const matchWith = (trace: OrderTrace) => (lines: OrderedGoods[]) => {
  const isUncertain = goodsText(lines) !== trace.goods
  return isUncertain && piecesOf(lines) !== trace.pieces ? undefined : { isUncertain }
}

const maxPages = 3

/** Finds an order in the buyer's list of orders. */
export async function findMemberOrder(
  services: Services,
  { trace, searchFrom }: Sent,
): Promise<Found | undefined> {
  const matchOf = matchWith(trace)
  const api = bindApi(ordersApi, services)
  const entries: MemberOrder[] = []
  let cursor: { lastOrderId: string; comparator?: string } = { lastOrderId: '' }
  for (let pageNo = 1; pageNo <= maxPages; pageNo++) {
    const filters = { status: '', refund: 0, isPubGoods: '', goodsName: '' } as const
    const { list, hasNextPage, lastOrderId, comparator } = await readRecords(
      api.listYmOrderNew({ pageNo, pageSize: 10, ...filters, ...cursor }),
    )
    entries.push(...(list ?? []))
    if (!hasNextPage) break
    cursor = { lastOrderId, comparator }
  }
  // A paid order has one entry per shop.
  for (const number of new Set(entries.map(({ orderNumber }) => orderNumber))) {
    const orders = entries.filter(({ orderNumber }) => orderNumber === number).map(orderOfList)
    const shops = orders.flatMap((order) => order.shops)
    const match = matchOf(shops.flatMap(({ lines }) => lines))
    if (!match) continue
    const { isPubGoods: isSharedGoods, orderStatus } = orders[0]!
    const detail = await readRecords(api.orderUserDetails({ orderId: idsOf({ shops }), isSharedGoods }))
    if (!detail) continue
    // Lists start with the latest order.
    if (!isSince(searchFrom, detail.createTime)) return undefined
    return { data: { order_num: number }, state: stateOf(orderStatus), ...match }
  }
  return undefined
}

/** Finds a franchise store's purchase. */
export async function findPurchase(
  services: Services,
  { trace, searchFrom }: Sent,
): Promise<Found | undefined> {
  const api = bindApi({ ...purchaseOrdersApi, ...orderRecordApi }, services)
  const matchOf = matchWith(trace)
  const purchases = await recordsSince(
    searchFrom,
    (pageNo) => api.appPurchaseOrderList({ pageNo, pageSize: 10, shippingState: '', options: '' }),
    ({ createTime }) => createTime,
  )
  for (const { orderId, orderDetailList, shippingState, orderStatus } of purchases) {
    const lines = (orderDetailList ?? []).map((line) => ({
      ...line,
      groupName: line.groupName ?? line.productSku,
    }))
    const match = matchOf(lines)
    // The list does not contain the number used for payment.
    const record =
      match && (await readRecords(api.queryOrderDetail({ id: orderId, isSharedGoods: orderKinds.purchase })))
    if (!record) continue
    const data = { order_num: record.orderMainNumber }
    return { data, state: stateOf(shippingState ?? orderStatus), ...match }
  }
  return undefined
}

/**
 * Finds an order of goods sold directly by their maker. These records have no time: without the order's number, the
 * buyer has to decide whether it is the one.
 */
export async function findDirectOrder(services: Services, { trace, done }: Sent): Promise<Found | undefined> {
  const number = (done?.data as Found['data'] | undefined)?.order_num
  const api = bindApi(quickSalesApi, services)
  const sales = await readRecords(api.listBought({ pageNo: 1, pageSize: 10, keyword: '', orderStatus: -1 }))
  const isGoods = ({ productName, productDetailGroupName, productQuantity }: QuickSale) =>
    goodsText([{ productName, groupName: productDetailGroupName, quantity: productQuantity }]) === trace.goods
  const found = sales?.find((sale) => (number ? sale.mainOrderNumber === String(number) : isGoods(sale)))
  if (!found) return undefined
  const data = { order_num: found.mainOrderNumber }
  return { data, state: stateOf(found.orderStatus), isUncertain: number === undefined }
}
