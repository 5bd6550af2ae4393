import { computed, reactive } from 'vue'
import { usePageState } from '@/kit'
import type { ApiEnvelope, ListPage, PagingByNo } from '@/common/reply'
import { useListPage } from '../lists/useListPage'
import { usePagedList, type PagedList } from '../usePagedList'

export interface Remittances<Row = unknown> {
  readonly tab: number
  readonly list: PagedList<Row>
  open: (tab: number) => void
}

/**
 * A store's remittances by state. `statuses` are the server's codes for pending, accepted and rejected remittances.
 *
 *     const remittances = useRemittances([0, 2, 1], (page) => api.listRemittances(page))
 *     <remittance-list :remittances="remittances">
 *       <remittance-card v-for="row in remittances.list.rows" …
 */
export function useRemittances<Row>(
  statuses: [number, number, number],
  load: (page: PagingByNo & { status: number }) => Promise<ApiEnvelope<ListPage<Row>>>,
) {
  const filters = usePageState('filters', { tab: 0 })
  const tab = computed(() => filters.value.tab)
  const list = usePagedList((page) => load({ ...page, status: statuses[tab.value]! }), { by: 'pageNo' })
  const changeFilters = useListPage(filters, list)
  return reactive({ tab, list, open: (chosen: number) => changeFilters({ tab: chosen }) }) as Remittances<Row>
}
