/** The first item with each id, in the list's order. Items without an id all stay; undefined ones are left out. */
export function uniqueBy<Item>(list: (Item | undefined)[], idOf: (item: Item) => unknown) {
  const seen = new Set<string>()
  return list.filter((item): item is Item => {
    if (item === undefined) return false
    const id = String(idOf(item) ?? '')
    return !id || (!seen.has(id) && Boolean(seen.add(id)))
  })
}

/** Splits a comma-separated list of the servers: "a,b". Empty for an empty text. */
export const partsOf = (joined: string | null | undefined) => (joined ?? '').split(',').filter(Boolean)
