/** The first item for each value of a field, in the list's order. */
export function uniqueBy<Item, Key extends keyof Item>(list: Item[] | null | undefined, key: Key) {
  const seen = new Set<string>()
  return (list ?? []).filter((item) => {
    const value = String(item[key])
    return !seen.has(value) && seen.add(value)
  })
}

/** Splits a comma-separated list of the servers: "a,b". Empty for an empty text. */
export const partsOf = (joined: string | null | undefined) => (joined ?? '').split(',').filter(Boolean)
