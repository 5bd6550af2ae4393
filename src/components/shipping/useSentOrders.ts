import { useEvent } from '@/common/eventBus'
import type { PagedList } from '../usePagedList'

/**
 * Updates a list after another page has sent an order: the list of all orders (tab 0) shows its new state, the list of
 * orders to send drops it.
 */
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
