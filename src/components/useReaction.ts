/**
 * A heart, a follow: what one tap switches on, and the next one off. It answers the finger at once, and turns back where
 * the server does not agree. Of each record one change at a time is on its way.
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
  /** Shows the person his change, with the count that goes with it. */
  show: (row: Row, now: boolean) => void
  /** Whether the server agrees. Where it does not, the person has been told. */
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
