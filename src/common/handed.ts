/** A page's record: its opener hands it over in memory; a link from outside has it as JSON in the page's address. */
export function handedRecord<Handed>(handed: unknown, written: string | undefined) {
  if (handed) return handed as Handed
  try {
    return written ? (JSON.parse(written) as Handed) : undefined
  } catch {
    return undefined
  }
}
