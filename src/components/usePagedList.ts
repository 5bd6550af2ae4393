import { reactive, shallowReactive } from 'vue'
import { resultOf, type ApiEnvelope, type Failure, type ListPage } from '@/common/reply'

/** The name that a server gives to the number of a page. */
type PageName = 'pageNum' | 'pageNo'
type PageOf<Name extends PageName> = Record<Name | 'pageSize', number>

interface Options<Name extends PageName> {
  by?: Name
  pageSize?: number
}

export interface PagedList<Row = unknown> {
  rows: Row[]
  /** How many there are in all, where the server tells. */
  readonly total: number | undefined
  readonly loading: boolean
  /** Why the last page that was asked for did not come. */
  readonly failed: Failure | undefined
  /** There is no further page. */
  readonly ended: boolean
  next: () => Promise<void>
  /** Asks for the first page again; the rows stay until the new ones are there. */
  reload: () => Promise<void>
  /** Asks again for all pages that are shown, for who comes back to the list: he finds his place. */
  refresh: () => Promise<void>
  /** Begins anew for another tab, filter or search: the former rows go at once. */
  restart: () => Promise<void>
}

/**
 * A list that grows at its end. One page loads at a time; the number of the next rises only when a page has come,
 * so that a failed one is asked for again; what arrives after a `reload` or `restart` belongs to an earlier tab,
 * filter or search and is dropped.
 *
 *   const orders = usePagedList((page) => api.listOrders({ status: tab.value, ...page }))
 *   onLoad(orders.reload)
 *   onReachBottom(orders.next)
 *   onPullDownRefresh(orders.reload)
 *   watch(tab, orders.restart)
 *
 * A server that counts its pages by `pageNo` takes `{ by: 'pageNo' }`. One that answers with nothing but rows does
 * not tell whether these are all: `{ whole: true }` says that they are, `{ whole: false }` that they are a page.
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
  /** How many pages have come. */
  let come = 0
  /** How many rows a full page has: a server may give fewer than it was asked for. */
  let size = pageSize
  /** The rows of the last page, to recognise when a server repeats it. */
  let lastPage = ''
  let run = 0

  /** Brings the next page, or several that then show together. */
  async function ask(count = 1): Promise<void> {
    const asked = run
    let rows = come ? list.rows : []
    let isUnsure = false
    list.loading = true
    list.failed = undefined
    for (let left = count; left > 0 && !list.ended; left--) {
      const { reply, failure } = await resultOf(load({ [by]: come + 1, pageSize } as PageOf<PageName>))
      if (asked !== run) return
      list.failed = failure
      if (!reply) break
      const page = readPage(reply.data)
      const text = JSON.stringify(page.rows)
      // Past the end, some servers send their last page again.
      if (text === lastPage) page.rows = []
      lastPage = text
      rows = [...rows, ...page.rows]
      come++
      const isFull = page.rows.length >= size
      const more = whole ? false : page.hasMore(come, rows.length)
      isUnsure = more === undefined && !isFull && come === 1
      if (come === 1) size = Math.min(size, page.rows.length)
      list.total = page.total
      list.ended = !page.rows.length || !(more ?? (isFull || isUnsure))
    }
    list.loading = false
    if (come) show(rows)
    // The server has not said whether a first page that is not full is the last.
    if (isUnsure && !list.ended && !list.failed) await ask()
  }

  function begin(count: number) {
    run++
    come = 0
    size = pageSize
    lastPage = ''
    list.ended = false
    return ask(count)
  }

  /** A page may change a row, such as its number of likes. */
  const show = (rows: Row[]) => void (list.rows = reactive(rows) as Row[])

  const list = shallowReactive({
    rows: [] as Row[],
    total: undefined as number | undefined,
    loading: false,
    failed: undefined as Failure | undefined,
    ended: false,
    async next() {
      // A page without rows is always at its end: it would ask for ever what has failed. There `reload` tries again.
      const hasNothing = list.failed && !list.rows.length
      if (!list.loading && !list.ended && !hasNothing) await ask()
    },
    reload: () => begin(1),
    refresh: () => begin(come || 1),
    async restart() {
      show([])
      list.total = undefined
      await list.reload()
    },
  })
  return list
}

/** Servers send pages in three shapes, and tell in several ways whether another follows, or not at all. */
function readPage<Row>(data: ListPage<Row> | Row[] | null) {
  const page = (Array.isArray(data) ? { list: data } : (data ?? {})) as {
    [Field in 'list' | 'records' | 'rows']?: Row[] | null
  } & { [Field in 'total' | 'pages' | 'totalPage']?: number | null } & {
    [Field in 'hasNextPage' | 'isLastPage']?: boolean | null
  }
  const total = page.total ?? undefined
  const pages = page.pages ?? page.totalPage
  return {
    rows: page.list ?? page.records ?? page.rows ?? [],
    total,
    hasMore(come: number, rows: number) {
      if (page.hasNextPage != null) return page.hasNextPage
      if (page.isLastPage != null) return !page.isLastPage
      if (pages != null) return come < pages
      return total === undefined ? undefined : rows < total
    },
  }
}
