/** A record that somebody else has written as JSON; nothing where it is none. */
export function readRecord<Written extends object>(text: string | null | undefined) {
  try {
    const record: unknown = JSON.parse(text || 'null')
    return record && typeof record === 'object' ? (record as Written) : undefined
  } catch {
    return undefined
  }
}
