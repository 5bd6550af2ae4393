import type { Ref } from 'vue'
import { onPullDownRefresh, onReachBottom, onShow, usePage } from '@/kit'
import type { PagedList } from '../usePagedList'

/**
 * For a page that consists of one list: loads more rows at the end, and refreshes them when the user returns to the
 * page. The returned function changes the filter, such as the tab or the search words, and restarts the list.
 *
 *   const filters = usePageState('filters', { tab: 0, words: '' })
 *   const list = usePagedList((page) => api.listOrders({ ...page, ...filters.value }))
 *   const changeFilters = useListPage(filters, list)
 *   <tab-row :model-value="filters.tab" @update:model-value="changeFilters({ tab: $event })" … />
 */
export function useListPage<Filters extends object>(
  filters: Ref<Filters>,
  list: Pick<PagedList, 'next' | 'refresh' | 'reload' | 'restart'>,
) {
  const page = usePage()
  onShow(() => void list.refresh())
  onReachBottom(list.next)
  onPullDownRefresh(list.reload)

  return (change: Partial<Filters>) => {
    filters.value = { ...filters.value, ...change }
    page.scrollTo(0, 0)
    void list.restart()
  }
}
