import { reactive, shallowReactive } from 'vue'
import { Told, type ApiEnvelope, type ListPage, type Paging } from '@/common/reply'

type Reply<Row> = ApiEnvelope<ListPage<Row> | Row[] | null> | undefined

export interface PagedList<Row = unknown> {
  rows: Row[]
  /** How many there are in all, where the server tells. */
  readonly total: number | undefined
  readonly loading: boolean
  /** The last page that was asked for did not come. */
  readonly failed: boolean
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
 */
export function usePagedList<Row>(load: (page: Paging) => Promise<Reply<Row>>, { pageSize = 10 } = {}) {
  let pageNum = 1
  let run = 0

  /** Brings the next page, or several that then show together. */
  async function ask(count = 1) {
    const asked = run
    let rows = pageNum === 1 ? [] : list.rows
    list.loading = true
    list.failed = false
    for (let come = 0; come < count && !list.ended; come++) {
      const reply = await load({ pageNum, pageSize }).catch((error: unknown) => {
        if (!(error instanceof Told)) console.error(error)
        return undefined
      })
      if (asked !== run) return
      if (!reply || reply.success === false) {
        list.failed = true
        break
      }
      const page = readPage(reply.data, pageNum, pageSize)
      rows = [...rows, ...page.rows]
      list.total = page.total
      list.ended = page.ended
      pageNum++
    }
    list.loading = false
    if (pageNum > 1) show(rows)
  }

  function begin(count: number) {
    run++
    pageNum = 1
    list.ended = false
    return ask(count)
  }

  /** A page may change a row, such as its number of likes. */
  const show = (rows: Row[]) => void (list.rows = reactive(rows) as Row[])

  const list = shallowReactive({
    rows: [] as Row[],
    total: undefined as number | undefined,
    loading: false,
    failed: false,
    ended: false,
    async next() {
      if (!list.loading && !list.ended) await ask()
    },
    reload: () => begin(1),
    refresh: () => begin(Math.ceil(list.rows.length / pageSize) || 1),
    async restart() {
      show([])
      list.total = undefined
      await list.reload()
    },
  })
  return list as PagedList<Row>
}

/** Servers send pages in three shapes, or the whole list at once. */
function readPage<Row>(data: ListPage<Row> | Row[] | null, pageNum: number, pageSize: number) {
  if (!data || Array.isArray(data)) return { rows: data ?? [], total: data?.length ?? 0, ended: true }
  const rows = ('list' in data ? data.list : 'records' in data ? data.records : data.rows) ?? []
  const { total } = data
  const pages = 'totalPage' in data ? data.totalPage : 'pages' in data ? data.pages : undefined
  const more =
    'hasNextPage' in data && data.hasNextPage !== undefined
      ? data.hasNextPage
      : 'isLastPage' in data && data.isLastPage !== undefined
        ? !data.isLastPage
        : pages !== undefined
          ? pageNum < pages
          : total !== undefined
            ? pageNum * pageSize < total
            : rows.length >= pageSize
  return { rows, total, ended: !more || !rows.length }
}
