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
  /** Its goods, as returned by `goodsText`. */
  goods: string
  /** The amount with its unit, for questions to the buyer. */
  total: string
}

interface OrderedGoods {
  productName: string
  groupName?: string
  quantity: number
}
/** The goods of an order as a text, whatever their sequence. Lists of orders contain no ids of goods. */
export const goodsText = (lines: OrderedGoods[]) =>
  lines
    .map(({ productName, groupName = '', quantity }) => `${productName} ${groupName} ×${quantity}`)
    .sort()
    .join()

type Found = FoundResult<{ order_num: string }>
type Sent = UnconfirmedRequest<OrderTrace>

const stateOf = (code: number | undefined): Found['state'] =>
  code === orderStates.toPay ? 'unpaid' : code === orderStates.refunded ? 'closed' : undefined

const maxPages = 3

/** Finds an order in the buyer's list of orders. */
export async function findMemberOrder(
  services: Services,
  { trace, since }: Sent,
): Promise<Found | undefined> {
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
    if (goodsText(shops.flatMap(({ lines }) => lines)) !== trace.goods) continue
    const { isPubGoods: isSharedGoods, orderStatus } = orders[0]!
    const detail = await readRecords(api.orderUserDetails({ orderId: idsOf({ shops }), isSharedGoods }))
    if (detail && isSince(since, detail.createTime))
      return { data: { order_num: number }, state: stateOf(orderStatus) }
  }
  return undefined
}

/** Finds a franchise store's purchase. */
export async function findPurchase(services: Services, { trace, since }: Sent): Promise<Found | undefined> {
  const api = bindApi({ ...purchaseOrdersApi, ...orderRecordApi }, services)
  const purchases = await recordsSince(
    since,
    (pageNo) => api.appPurchaseOrderList({ pageNo, pageSize: 10, shippingState: '', options: '' }),
    ({ createTime }) => createTime,
  )
  const found = purchases.find(
    ({ orderDetailList }) =>
      goodsText(
        (orderDetailList ?? []).map((line) => ({ ...line, groupName: line.groupName ?? line.productSku })),
      ) === trace.goods,
  )
  if (!found) return undefined
  // The list does not contain the number used for payment.
  const record = await readRecords(
    api.queryOrderDetail({ id: found.orderId, isSharedGoods: orderKinds.purchase }),
  )
  return record
    ? {
        data: { order_num: record.orderMainNumber },
        state: stateOf(found.shippingState ?? found.orderStatus),
      }
    : undefined
}

/**
 * Finds an order of goods sold directly by their maker. These records have no time, so without its number an order is
 * found only while it is unpaid. Continuing with an older order of the same goods charges nothing twice.
 */
export async function findDirectOrder(services: Services, { trace, done }: Sent): Promise<Found | undefined> {
  const number = (done?.data as Found['data'] | undefined)?.order_num
  const orderStatus = number ? -1 : orderStates.toPay
  const api = bindApi(quickSalesApi, services)
  const sales = await readRecords(api.listBought({ pageNo: 1, pageSize: 10, keyword: '', orderStatus }))
  const isGoods = ({
    productName,
    productDetailGroupName: groupName,
    productQuantity: quantity,
  }: QuickSale) => goodsText([{ productName, groupName, quantity }]) === trace.goods
  const found = sales?.find((sale) => (number ? sale.mainOrderNumber === String(number) : isGoods(sale)))
  return found && { data: { order_num: found.mainOrderNumber }, state: stateOf(found.orderStatus) }
}

export const nameOfOrder = ({ total }: OrderTrace) => `${total}的订单`
