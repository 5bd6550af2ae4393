import { ref } from 'vue'
import type { LiveRoom } from '@/common/api/liveRooms'
import { readDate } from '@/common/dates'
import { roomStates } from '@/common/roomStates'
import { serverNow } from '@/common/serverClock'
import { useCountdown } from '../useCountdown'

/** Minimum time between two requests, in ms. */
const pollInterval = 10_000

/** Polls an announced room from its scheduled time on, since the server sends no event when the broadcast starts. */
export function useRoomStart(room: () => LiveRoom | undefined, refresh: () => Promise<unknown>) {
  const lastRequestAt = ref(0)
  const next = () => {
    const { status, estimateTime } = room() ?? {}
    return status === roomStates.announced
      ? Math.max(readDate(estimateTime)?.getTime() ?? 0, lastRequestAt.value + pollInterval)
      : undefined
  }
  useCountdown(next, async () => {
    await refresh()
    lastRequestAt.value = serverNow()
  })
}
