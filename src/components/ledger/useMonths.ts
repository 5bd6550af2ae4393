import { reactive, watch } from 'vue'
import { onReachBottom, onShow, usePageState } from '@/kit'
import { formatDate } from '@/common/dates'
import type { ApiEnvelope, ListPage, PagingByNo } from '@/common/reply'
import { serverNow } from '@/common/serverClock'
import { usePagedList, type PagedList } from '../usePagedList'

export interface Months<Row = unknown> {
  /** The first day of the selected month: "2026-05-01". */
  readonly month: string
  readonly list: PagedList<Row>
  open: (month: string) => void
}

/**
 * The entries of an account for one month. `<month-list>` shows them:
 *
 *     const income = useMonths((month, page) => api.pageIncome({ beginTime: month, ...page }))
 *     <month-list :months="income"><ledger-entry v-for="entry in income.list.rows" … /></month-list>
 */
export function useMonths<Row>(
  load: (month: string, page: PagingByNo) => Promise<ApiEnvelope<ListPage<Row> | null> | undefined>,
): Months<Row> {
  const month = usePageState('month', formatDate(serverNow(), 'yyyy-MM-01'))
  const list = usePagedList<Row, 'pageNo'>((page) => load(month.value, page), {
    by: 'pageNo',
    // Gifts and recharges may have the same id, and two gifts in the same second are equal.
    id: () => undefined,
  })
  watch(month, list.restart)
  onShow(() => void list.refresh())
  onReachBottom(() => void list.next())
  return reactive({ month, list, open: (chosen: string) => void (month.value = chosen) }) as Months<Row>
}
