/**
 * Toggles a like, a follow or a similar reaction. The change shows immediately and is reverted when the request fails.
 * Each row has one request at a time.
 *
 *   const like = useReaction<Clip>({
 *     id: (clip) => clip.id,
 *     is: (clip) => clip.isPraise,
 *     show: (clip, liked) => …,
 *     ask: async (clip, liked) => (await api.praise({ videoId: clip.id }))?.success === true,
 *   })
 */
export function useReaction<Row>({
  id,
  is,
  show,
  ask,
}: {
  id: (row: Row) => string
  is: (row: Row) => boolean
  /** Updates the row, including its count. */
  show: (row: Row, now: boolean) => void
  /** Sends the change and resolves to whether it succeeded. Errors have been shown to the user by then. */
  ask: (row: Row, wanted: boolean) => Promise<boolean>
}) {
  const asked = new Set<string>()
  return async (row: Row) => {
    const key = id(row)
    if (asked.has(key)) return
    asked.add(key)
    const wanted = !is(row)
    show(row, wanted)
    try {
      if (!(await ask(row, wanted))) show(row, !wanted)
    } finally {
      asked.delete(key)
    }
  }
}
