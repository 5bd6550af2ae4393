import type { Ref } from 'vue'
import { onPullDownRefresh, onReachBottom, onShow, usePage } from '@/kit'
import type { PagedList } from '../usePagedList'

/**
 * For a page that consists of one list: loads more rows at the end, and refreshes them when the user returns to the
 * page. The returned function changes the filter, such as the tab or the search words, and restarts the list.
 *
 *   const wanted = usePageState('wanted', { tab: 0, words: '' })
 *   const list = usePagedList((page) => api.listOrders({ ...page, ...wanted.value }))
 *   const want = useListPage(wanted, list)
 *   <tab-row :model-value="wanted.tab" @update:model-value="want({ tab: $event })" … />
 */
export function useListPage<Wanted extends object>(
  wanted: Ref<Wanted>,
  list: Pick<PagedList, 'next' | 'refresh' | 'reload' | 'restart'>,
) {
  const page = usePage()
  onShow(() => void list.refresh())
  onReachBottom(list.next)
  onPullDownRefresh(list.reload)

  return (change: Partial<Wanted>) => {
    wanted.value = { ...wanted.value, ...change }
    page.scrollTo(0, 0)
    void list.restart()
  }
}
