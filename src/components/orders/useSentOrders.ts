import type { Code } from '@/common/api/orders'
import { useEvent } from '@/common/eventBus'
import type { PagedList } from '../usePagedList'

/** An order that another page has sent shows so at once in the list of all, and leaves the list of those to send. */
export const useSentOrders = (list: PagedList<{ id: string; shippingState?: Code }>) =>
  useEvent('setUpdeliver', ({ id, currTabInd }) => {
    const order = list.rows.find((row) => row.id === id)
    if (!order) return
    if (currTabInd === 0) order.shippingState = 4
    else list.rows.splice(list.rows.indexOf(order), 1)
  })
