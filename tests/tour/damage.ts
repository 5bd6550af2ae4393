const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

type Fields = (value: unknown) => unknown

/** Does something to all that a list or a record holds. */
function inside(value: unknown, change: Fields): unknown {
  if (Array.isArray(value)) return value.map(change)
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, change(field)]))
}

/** Lists and records stay, but their fields hold nothing. */
export const withoutFields: Fields = (value) =>
  typeof value === 'object' && value !== null ? inside(value, withoutFields) : undefined

/** Null for every list in a record, but for those in rows. */
export const withoutLists: Fields = (value) =>
  isRecord(value) ? inside(value, (field) => (Array.isArray(field) ? null : withoutLists(field))) : value

/** Null for every record in a record, but for those in rows. */
export const withoutRecords: Fields = (value) =>
  isRecord(value) ? inside(value, (field) => (isRecord(field) ? null : field)) : value

const long: Fields = (field) => (typeof field === 'string' ? `${field}${'长'.repeat(300)}` : field)

/**
 * Adds damaged copies of its first record to every list. Each lacks a field, or has null there beside very long
 * texts.
 */
export const withDamagedRows: Fields = (value) => {
  const whole = inside(value, withDamagedRows)
  const [first] = Array.isArray(value) ? (value as unknown[]) : []
  if (!isRecord(first)) return whole
  const copies = Object.keys(first).flatMap((key) => [
    { ...first, [key]: undefined },
    { ...(inside(first, long) as object), [key]: null },
  ])
  return [...(whole as unknown[]), ...copies]
}
