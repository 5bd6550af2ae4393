/** A list may move between two of its pages, which then bring the same row: it stays where it came first. */
export function uniqueRows<Row extends { id: string }>(rows: (Row | undefined)[]) {
  const seen = new Set<string>()
  return rows.filter((row): row is Row => {
    const id = String(row?.id)
    return row !== undefined && !seen.has(id) && Boolean(seen.add(id))
  })
}
