type Change = (value: unknown, key: string) => unknown

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Changes every field that holds no list or record, however deep it lies. What becomes undefined is left out. */
export function changeFields(value: unknown, change: Change): unknown {
  if (Array.isArray(value)) return value.map((item) => changeFields(item, change))
  if (!isRecord(value)) return value
  return Object.fromEntries(
    Object.entries(value).map(([key, field]) => [
      key,
      typeof field === 'object' && field !== null ? changeFields(field, change) : change(field, key),
    ]),
  )
}

/** Changes the first record of every list; those after it stay as they are. */
export function changeFirstRows(value: unknown, change: (row: unknown) => unknown): unknown {
  if (Array.isArray(value)) return value.map((row, index) => (index ? row : change(row)))
  if (!isRecord(value)) return value
  return Object.fromEntries(
    Object.entries(value).map(([key, field]) => [key, changeFirstRows(field, change)]),
  )
}
