/**
 * Toggles a like, a follow or a similar reaction. The change shows immediately and is reverted when the request fails.
 * Each row has one request at a time.
 *
 *   const like = useReaction<Clip>({
 *     id: (clip) => clip.id,
 *     isActive: (clip) => clip.isPraise,
 *     show: (clip, liked) => …,
 *     save: async (clip, liked) => (await api.praise({ videoId: clip.id }))?.success === true,
 *   })
 */
export function useReaction<Row>({
  id,
  isActive,
  show,
  save,
}: {
  id: (row: Row) => string
  isActive: (row: Row) => boolean
  /** Updates the row, including its count. */
  show: (row: Row, active: boolean) => void
  /** Sends the change and resolves to whether it succeeded. Errors have been shown to the user by then. */
  save: (row: Row, active: boolean) => Promise<boolean>
}) {
  const pending = new Set<string>()
  return async (row: Row) => {
    const key = id(row)
    if (pending.has(key)) return
    pending.add(key)
    const active = !isActive(row)
    show(row, active)
    try {
      const result = (await save(row, active)) ? active : !active
      // The row may have reloaded in the meantime, with its state before or after the change.
      if (isActive(row) !== result) show(row, result)
    } finally {
      pending.delete(key)
    }
  }
}
