import { readRecord } from './readRecord'

/**
 * What a page was opened for. Its opener hands the record over in memory. A link can be anybody's: of the JSON in it
 * count only the fields that are named here, by which a server finds the rest.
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
