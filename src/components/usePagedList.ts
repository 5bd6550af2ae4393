import { reactive, shallowReactive } from 'vue'
import { readPage } from '@/common/listPages'
import { resultOf, type ApiEnvelope, type Failure, type ListPage } from '@/common/reply'

/** The request field for the page number, which differs between servers. */
type PageName = 'pageNum' | 'pageNo'
type PageOf<Name extends PageName> = Record<Name | 'pageSize', number>

interface Options<Name extends PageName> {
  by?: Name
  pageSize?: number
}

export interface PagedList<Row = unknown> {
  rows: Row[]
  /** Number of rows on all pages, when the server reports it. */
  readonly total: number | undefined
  readonly loading: boolean
  /** Why the last request failed. */
  readonly failed: Failure | undefined
  /** Whether the last page has loaded. */
  readonly ended: boolean
  next: () => Promise<void>
  /** Loads the first page again. The current rows stay until it has loaded. */
  reload: () => Promise<void>
  /** Loads all shown pages again, so that a user who returns to the list keeps their scroll position. */
  refresh: () => Promise<void>
  /** Clears the rows and loads the first page, for another tab, filter or search. */
  restart: () => Promise<void>
}

/**
 * A list that loads page by page as the user scrolls. One page loads at a time, and a failed page is requested again.
 * After `reload` or `restart`, responses to earlier requests are ignored.
 *
 *   const orders = usePagedList((page) => api.listOrders({ status: tab.value, ...page }))
 *   onLoad(orders.reload)
 *   onReachBottom(orders.next)
 *   onPullDownRefresh(orders.reload)
 *   watch(tab, orders.restart)
 *
 * Pass `{ by: 'pageNo' }` for a server that counts its pages by `pageNo`. A response may be a plain array of rows,
 * which does not say whether more follow: pass `{ whole: true }` when it is the complete list, `{ whole: false }` when
 * it is one page.
 */
export function usePagedList<Row, Name extends PageName = 'pageNum'>(
  load: (page: PageOf<Name>) => Promise<ApiEnvelope<ListPage<Row> | null> | undefined>,
  options?: Options<Name>,
): PagedList<Row>
export function usePagedList<Row, Name extends PageName = 'pageNum'>(
  load: (page: PageOf<Name>) => Promise<ApiEnvelope<ListPage<Row> | Row[] | null> | undefined>,
  options: Options<Name> & { whole: boolean },
): PagedList<Row>
export function usePagedList<Row>(
  load: (page: PageOf<PageName>) => Promise<ApiEnvelope<ListPage<Row> | Row[] | null> | undefined>,
  { by = 'pageNum', pageSize = 10, whole }: Options<PageName> & { whole?: boolean } = {},
): PagedList<Row> {
  /** Number of pages loaded. */
  let loadedPages = 0
  /** Number of rows on a full page. A server may return fewer rows than requested. */
  let fullPageSize = pageSize
  /** The rows of the last page as JSON, to recognise a page that the server repeats. */
  let lastPage = ''
  let run = 0

  /** Loads the next page, or several pages that are then shown together. */
  async function loadPages(count = 1): Promise<void> {
    const thisRun = run
    let rows = loadedPages ? list.rows : []
    let isEndUnknown = false
    list.loading = true
    list.failed = undefined
    for (let left = count; left > 0 && !list.ended; left--) {
      const { reply, failure } = await resultOf(load({ [by]: loadedPages + 1, pageSize } as PageOf<PageName>))
      if (thisRun !== run) return
      list.failed = failure
      if (!reply) break
      const page = readPage(reply.data)
      const text = JSON.stringify(page.rows)
      // Past the end, some servers return their last page again.
      if (text === lastPage) page.rows = []
      lastPage = text
      rows = [...rows, ...page.rows]
      loadedPages++
      const isFull = page.rows.length >= fullPageSize
      const hasMore = whole ? false : page.hasMore(loadedPages, rows.length)
      isEndUnknown = hasMore === undefined && !isFull && loadedPages === 1
      if (loadedPages === 1) fullPageSize = Math.min(fullPageSize, page.rows.length)
      list.total = page.total
      list.ended = !page.rows.length || !(hasMore ?? (isFull || isEndUnknown))
    }
    list.loading = false
    if (loadedPages) setRows(rows)
    // The first page was not full, and the server did not say whether it is the last. Only the next page can tell.
    if (isEndUnknown && !list.ended && !list.failed) await loadPages()
  }

  function loadFromStart(count: number) {
    run++
    loadedPages = 0
    fullPageSize = pageSize
    lastPage = ''
    list.ended = false
    return loadPages(count)
  }

  /** Rows are reactive because pages change them, for example their number of likes. */
  const setRows = (rows: Row[]) => void (list.rows = reactive(rows) as Row[])

  const list = shallowReactive({
    rows: [] as Row[],
    total: undefined as number | undefined,
    loading: false,
    failed: undefined as Failure | undefined,
    ended: false,
    async next() {
      // An empty page is always scrolled to its end and would repeat a failed request forever. Only `reload` retries
      // it.
      const hasNothing = list.failed && !list.rows.length
      if (!list.loading && !list.ended && !hasNothing) await loadPages()
    },
    reload: () => loadFromStart(1),
    refresh: () => loadFromStart(loadedPages || 1),
    async restart() {
      setRows([])
      list.total = undefined
      await list.reload()
    },
  })
  return list
}
