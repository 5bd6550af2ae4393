import { counterApi } from '@/common/api/counter'
import { bindApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { orderRecordApi } from '@/common/api/orderRecords'
import { ordersApi } from '@/common/api/orders'
import { purchaseOrdersApi } from '@/common/api/purchaseOrders'
import { quickSalesApi } from '@/common/api/quickSales'
import { readPage } from '@/common/listPages'
import { orderOfDetail } from '@/common/orders/replies/memberOrders'
import { orderKinds } from '@/common/orders/order'
import { isOffline } from '@/common/orders/replies/read'
import { orderStates, type OrderState } from '@/common/orders/states'
import { dataOf, ReportedError, type ApiResponse, type ListPage } from '@/common/reply'
import type { Services } from '@/common/services'
import type { PayState } from './paymentProviders'

/** The mall's kinds of orders that have requests of their own. */
export type OrderRecordKind = 'order' | 'purchase' | 'quickSale' | 'storePurchase' | 'counterSale'

/** `unknown`: the record exists, but does not state whether the order is paid. */
type RecordedState = PayState | 'unknown'

interface OrderRecords {
  /**
   * Reads the payment state by the record's id. Resolves to `undefined` without a record, and throws `ReportedError`
   * with the response when the server refuses.
   */
  read: (id: string) => Promise<RecordedState | undefined>
  /** Reads the amount due, also by the record's id. */
  readDue?: (id: string) => Promise<Yuan | undefined>
  /** Finds the id of a recent order by its number for payment. */
  find?: (ordernum: string) => Promise<string | undefined>
}

const paidStates: OrderState[] = Object.values(orderStates).filter((state) => state !== orderStates.toPay)

function payStateOf(state: number | undefined): RecordedState {
  if (state === orderStates.toPay) return 'unpaid'
  return paidStates.includes(state as OrderState) ? 'paid' : 'unknown'
}

/** Quick sales use this code for rejected orders. */
const rejected = 7
const quickSaleState = (state: number) => (state === rejected ? 'closed' : payStateOf(state))

async function readFrom<Data, Value>(
  request: ApiResponse<Data>,
  valueOf: (data: NonNullable<Data>) => Value | undefined,
) {
  const reply = await request
  if (!reply?.success) throw new ReportedError(reply?.message, reply)
  return reply.data ? valueOf(reply.data) : undefined
}

const rowsOf = async <Row>(request: ApiResponse<ListPage<Row> | Row[] | null>) =>
  readPage((await dataOf(request)) ?? null).rows

const newest = { pageNo: 1, pageSize: 10 }

/** Numbers for payment by record id, for lists that do not contain them. */
const numbers = new Map<string, string>()

/** The requests that read the records of each kind of order. */
export function orderRecords(services: Services): Record<OrderRecordKind, OrderRecords> {
  const api = bindApi(
    { ...ordersApi, ...orderRecordApi, ...purchaseOrdersApi, ...quickSalesApi, ...counterApi },
    services,
  )

  async function findAmong(ids: string[], ordernum: string, isSharedGoods?: number) {
    for (const id of ids) {
      const number =
        numbers.get(id) ?? (await dataOf(api.queryOrderDetail({ id, isSharedGoods })))?.orderMainNumber
      if (number) numbers.set(id, number)
      if (number === ordernum) return id
    }
    return undefined
  }

  return {
    order: {
      read: (id) =>
        readFrom(api.orderUserDetails({ orderId: id, isSharedGoods: 0 }), ({ shippingState }) =>
          payStateOf(shippingState),
        ),
      readDue: (id) =>
        readFrom(
          api.orderUserDetails({ orderId: id, isSharedGoods: 0 }),
          (detail) => orderOfDetail(detail).totalAmount,
        ),
      find: async (ordernum) => `[${ordernum}]`,
    },
    purchase: {
      read: (id) =>
        readFrom(api.appPurchaseOrderDetail(id), ({ shippingState, orderStatus }) =>
          payStateOf(shippingState ?? orderStatus),
        ),
      readDue: (id) => readFrom(api.appPurchaseOrderDetail(id), ({ totalAmount }) => totalAmount),
      async find(ordernum) {
        const rows = await rowsOf(api.appPurchaseOrderList({ ...newest, shippingState: '', options: '' }))
        return findAmong(
          rows.map(({ orderId }) => orderId),
          ordernum,
          orderKinds.purchase,
        )
      },
    },
    quickSale: {
      read: (orderNumber) =>
        readFrom(api.querySale({ orderNumber }), ({ orderStatus }) => quickSaleState(orderStatus)),
      readDue: (orderNumber) => readFrom(api.querySale({ orderNumber }), ({ actualAmount }) => actualAmount),
      async find(ordernum) {
        const rows = await rowsOf(api.listBought({ ...newest, keyword: '', orderStatus: -1 }))
        return rows.find(({ mainOrderNumber }) => mainOrderNumber === ordernum)?.orderNumber
      },
    },
    storePurchase: {
      read: (id) =>
        readFrom(api.queryStorePurchase({ id }), ({ orderStatus }) => quickSaleState(orderStatus)),
    },
    counterSale: {
      read: (id) => readFrom(api.queryOrderDetail({ id }), ({ shippingState }) => payStateOf(shippingState)),
      async find(ordernum) {
        const rows = await rowsOf(api.listPickUpOrders())
        return findAmong(
          rows.filter(isOffline).map(({ id }) => id),
          ordernum,
        )
      },
    },
  }
}
