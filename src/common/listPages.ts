import { uniqueBy } from './lists'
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

/** Returns what identifies a row, or nothing for rows without an id. */
export type IdOf<Row> = (row: Row) => unknown

/**
 * Merges the first page, which was loaded again, with the rows after it. They begin after the page's last row, wherever
 * that was before. Returns undefined if it is unknown, so that there may be other rows in between.
 */
export function mergeFirstPage<Row>(page: Row[], rows: Row[], idOf: IdOf<Row>) {
  if (JSON.stringify(page) === JSON.stringify(rows.slice(0, page.length))) return rows
  // Rows without an id are recognised by their content, unless another row is the same.
  const keyOf = (row: Row) => idOf(row) || JSON.stringify(row)
  const [lastKey] = page.slice(-1).map(keyOf)
  const places = rows.flatMap((row, place) => (keyOf(row) === lastKey ? [place] : []))
  return places.length === 1 ? uniqueBy([...page, ...rows.slice(places[0]! + 1)], idOf) : undefined
}
