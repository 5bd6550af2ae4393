import { readRecord } from './readRecord'

/**
 * Returns the record for which a page was opened. Records passed by another page of the app are trusted. Links can be
 * forged: of the JSON in a link, only the named fields are used, with which a server finds the record.
 */
export function handedRecord<Handed extends object>(
  handed: unknown,
  link: string | undefined,
  ...named: (keyof Handed)[]
): Partial<Handed> {
  if (handed) return handed as Handed
  const record: Partial<Handed> = readRecord(link) ?? {}
  return Object.fromEntries(named.map((name) => [name, record[name]])) as Partial<Handed>
}
