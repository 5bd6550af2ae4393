import { computed } from 'vue'
import { usePageState } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { ordersApi } from '@/common/api/orders'
import { useEvent } from '@/common/eventBus'
import { uniqueBy } from '@/common/lists'
import { orderOfList } from '@/common/orders/replies/memberOrders'
import { noFilter } from '@/components/orders/filterMenus'
import { usePagedList } from '@/components/usePagedList'

/** The order tabs with the state that each requests. */
export const orderTabs = [
  { text: '全部', status: '', refund: 0 },
  { text: '待付款', status: '0', refund: 0 },
  { text: '待发货', status: '3', refund: 0 },
  { text: '待收货', status: '4', refund: 0 },
  { text: '待评价', status: '5', refund: 0 },
  { text: '退款', status: '', refund: 1 },
] as const

/** The user's orders, filtered by tab, type and goods name. The filter survives a reload. */
export function useOrders(tab: number) {
  const api = useApi(ordersApi)
  const filters = usePageState('filters', { tab, filter: noFilter(), goodsName: '' })

  /**
   * The cursor of the next page. Each reload creates a new object, so a late response cannot change the current one.
   */
  let cursor: { lastOrderId: string; comparator?: string } = { lastOrderId: '' }

  const list = usePagedList(
    async (page) => {
      if (page.pageNo === 1) cursor = { comparator: cursor.comparator, lastOrderId: '' }
      const currentCursor = cursor
      const { status, refund } = orderTabs[filters.value.tab] ?? orderTabs[0]
      const { goodsName, filter } = filters.value
      // This menu has a single filter, whose value is stored in `selectTime`.
      const sent = { ...page, status, refund, isPubGoods: filter.selectTime, goodsName, ...currentCursor }
      const reply = await api.listYmOrderNew(sent)
      if (!reply.success) return reply
      const { lastOrderId, comparator, hasNextPage, list: found } = reply.data
      Object.assign(currentCursor, { lastOrderId, comparator })
      return { ...reply, data: { list: (found ?? []).map(orderOfList), hasNextPage } }
    },
    { by: 'pageNo' },
  )

  // Pages overlap when new orders were placed in the meantime.
  const rows = computed(() => (filters.value.tab === 0 ? list.rows : uniqueBy(list.rows, 'serialNumber')))

  /** Status texts sent by other pages, by order id. The next response replaces them. */
  useEvent('SearchOnevent', ({ id, data }) => {
    const order = list.rows.find(({ orderId }) => orderId === id)
    if (!order) return
    if (filters.value.tab === 0) order.status = data
    else list.rows.splice(list.rows.indexOf(order), 1)
  })

  return { filters, list, rows }
}
