import type { Ref } from 'vue'
import { onPullDownRefresh, onReachBottom, onShow, usePage } from '@/kit'
import type { PagedList } from '../usePagedList'

/**
 * A page that is one list: it grows at its end, and is asked for again for who comes back to it. The function changes
 * what is wanted, such as the tab or the words, and begins the list anew.
 *
 *   const wanted = useKept('wanted', { tab: 0, words: '' })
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
