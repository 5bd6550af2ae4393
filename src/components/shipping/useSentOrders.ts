import { useEvent } from '@/common/eventBus'
import type { PagedList } from '../usePagedList'

/** An order that another page has sent shows so at once in the list of all, and leaves the list of those to send. */
export const useSentOrders = <Row extends { shippingState?: number }>(
  event: 'setUpdeliver' | 'setSupplierOrder',
  list: PagedList<Row>,
  idOf: (row: Row) => string,
) =>
  useEvent(event, ({ id, currTabInd }) => {
    const order = list.rows.find((row) => idOf(row) === id)
    if (!order) return
    if (currTabInd === 0) Object.assign(order, { orderStatus: 4, shippingState: 4 })
    else list.rows.splice(list.rows.indexOf(order), 1)
  })
