import { onHide, vibrate } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { liveRoomsApi } from '@/common/api/liveRooms'

/** So long after the last one, in ms, likes go out together. */
const rest = 5000

/** The likes that a viewer gives: each counts at once on his screen, and reaches the server once. */
export function useLikes(roomNo: () => string) {
  const { likeRoom } = useApi(liveRoomsApi)
  /** Which the server does not know yet. */
  let unsent = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  let isSending = false

  async function send() {
    clearTimeout(timer)
    const count = unsent
    if (!count || isSending) return
    isSending = true
    const reply = await likeRoom({ roomNo: roomNo(), count })
    isSending = false
    // Those that were lost go along with the next ones; those that were refused will never count.
    if (reply) unsent -= count
    if (reply && unsent) timer = setTimeout(send, rest)
  }
  // Who leaves has liked all the same.
  onHide(send)

  return function like(count = 1) {
    void vibrate()
    unsent += count
    clearTimeout(timer)
    timer = setTimeout(send, rest)
  }
}
