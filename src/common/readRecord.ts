/** Parses JSON from an untrusted source. Returns undefined when it is not a record. */
export function readRecord<Written extends object>(text: string | null | undefined) {
  try {
    const record: unknown = JSON.parse(text || 'null')
    return record && typeof record === 'object' ? (record as Written) : undefined
  } catch {
    return undefined
  }
}
