/**
 * Removes repeated rows. When a list changes between the requests for two pages, both can contain the same row. The
 * first one is kept.
 */
export function uniqueRows<Row extends { id: string }>(rows: (Row | undefined)[]) {
  const seen = new Set<string>()
  return rows.filter((row): row is Row => {
    const id = String(row?.id)
    return row !== undefined && !seen.has(id) && Boolean(seen.add(id))
  })
}
