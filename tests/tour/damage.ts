const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

type Fields = (value: unknown) => unknown

/** Applies a change to every item of a list or field of a record. */
function inside(value: unknown, change: Fields): unknown {
  if (Array.isArray(value)) return value.map(change)
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, change(field)]))
}

/** Keeps lists and records, but empties their fields. */
export const withoutFields: Fields = (value) =>
  typeof value === 'object' && value !== null ? inside(value, withoutFields) : undefined

/** Replaces matching fields of all records with null. */
const without = (matches: (key: string, field: unknown) => boolean): Fields => {
  const change: Fields = (value) =>
    isRecord(value)
      ? Object.fromEntries(
          Object.entries(value).map(([key, field]) => [key, matches(key, field) ? null : change(field)]),
        )
      : Array.isArray(value)
        ? value.map(change)
        : value
  return change
}
const isCode = (key: string) => /(id|no|num|number|type|code|state|status)$/i.test(key)
/** Removes every name, address and description, but no ids, codes and amounts. */
export const withoutTexts = without(
  (key, field) => typeof field === 'string' && !isCode(key) && /[^\d.]/.test(field),
)
/** Removes every price, stock and balance. */
export const withoutAmounts = without(
  (key, field) => /price|amount|balance|count|money$/i.test(key) && /^-?[\d.]+$/.test(String(field)),
)

/** Replaces every list in a record with null, except for lists in rows. */
export const withoutLists: Fields = (value) =>
  isRecord(value) ? inside(value, (field) => (Array.isArray(field) ? null : withoutLists(field))) : value

/** Replaces every record in a record with null, except for records in rows. */
export const withoutRecords: Fields = (value) =>
  isRecord(value) ? inside(value, (field) => (isRecord(field) ? null : field)) : value

/** Adds damaged copies of its records to every list. Each copy lacks one field. */
export const withDamagedRows: Fields = (value) => {
  const whole = inside(value, withDamagedRows)
  if (!Array.isArray(value)) return whole
  const copies = kindsOf(value.filter(isRecord)).flatMap((row) =>
    Object.keys(row).map((key) => ({ ...row, [key]: undefined })),
  )
  return [...(whole as unknown[]), ...copies]
}

/**
 * Returns one record of each kind in a list. Kinds are told apart by fields whose values repeat, such as states and
 * types.
 */
function kindsOf(rows: Record<string, unknown>[]) {
  const kinds = new Map<string, Record<string, unknown>>()
  const codes = Object.keys(rows[0] ?? {}).filter((key) => {
    const values = new Set(rows.map((row) => row[key]))
    return values.size > 1 && values.size <= rows.length / 2
  })
  for (const row of rows) {
    const kind = JSON.stringify(codes.map((key) => row[key]))
    if (!kinds.has(kind)) kinds.set(kind, row)
  }
  return [...kinds.values()].slice(0, 6)
}
