import { onHide, vibrate } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { liveRoomsApi } from '@/common/api/liveRooms'

/** Likes are sent together, this long after the last one, in ms. */
const sendDelay = 5000

/** Returns a function that collects the viewer's likes and sends them in batches. */
export function useLikes(roomNo: () => string) {
  const { likeRoom } = useApi(liveRoomsApi)
  /** Likes that the server has not received yet. */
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
    // After a failed request the likes are sent with the next batch. Refused likes are dropped.
    if (reply) unsent -= count
    if (reply && unsent) timer = setTimeout(send, sendDelay)
  }
  // Send the remaining likes when the viewer leaves the page.
  onHide(send)

  return function like(count = 1) {
    void vibrate()
    unsent += count
    clearTimeout(timer)
    timer = setTimeout(send, sendDelay)
  }
}
