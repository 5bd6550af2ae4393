import { reactive, ref, watch } from 'vue'
import { onReachBottom, onShow, usePageState } from '@/kit'
import type { ApiEnvelope, ListPage, PagingByNo } from '@/common/reply'
import { usePagedList, type PagedList } from '../usePagedList'
import type { Days } from './days'

/** The requested page: paging, tab index and date range, if one is selected. */
export type LedgerPage = PagingByNo & { tab: number; days: Days | undefined }

export interface Ledger<Row = unknown> {
  readonly tab: number
  readonly days: Days | undefined
  readonly list: PagedList<Row>
  /** Selects another tab and clears the date range. */
  open: (tab: number) => void
  narrow: (days: Days | undefined) => void
}

/**
 * The entries of an account, filtered by tab and date. `<ledger-view>` shows them:
 *
 *     const ledger = useLedger(({ tab, days, ...page }) => api.listRecords({ type: tab, ...page, … }))
 *     <ledger-view :ledger="ledger" :tabs="['账户明细', '入账记录', '出账记录']" has-overview>
 *       <ledger-entry v-for="entry in ledger.list.rows" :key="entry.id" :title="…" :amount="entry.balance" sign="+" />
 *     </ledger-view>
 */
export function useLedger<Row>(
  load: (page: LedgerPage) => Promise<ApiEnvelope<ListPage<Row> | Row[] | null> | undefined>,
  { pageSize = 10 } = {},
): Ledger<Row> {
  const tab = usePageState('ledger', 0)
  const days = ref<Days>()
  const list = usePagedList<Row, 'pageNo'>((page) => load({ ...page, tab: tab.value, days: days.value }), {
    by: 'pageNo',
    pageSize,
    whole: false,
  })
  watch([tab, days], list.restart)
  onShow(() => void list.refresh())
  onReachBottom(() => void list.next())
  return reactive({
    tab,
    days,
    list,
    open(chosen: number) {
      tab.value = chosen
      days.value = undefined
    },
    narrow: (chosen: Days | undefined) => void (days.value = chosen),
  }) as Ledger<Row>
}
