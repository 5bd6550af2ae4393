import type { ListPage } from './reply'

/** Servers return pages in three shapes, and differ in how they report whether another page follows, if at all. */
export function readPage<Row>(data: ListPage<Row> | Row[] | null) {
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
    hasMore(loadedPages: number, rows: number) {
      if (page.hasNextPage != null) return page.hasNextPage
      if (page.isLastPage != null) return !page.isLastPage
      if (pages != null) return loadedPages < pages
      return total === undefined ? undefined : rows < total
    },
  }
}
