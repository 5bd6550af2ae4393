import { ref } from 'vue'
import type { LiveRoom } from '@/common/api/liveRooms'
import { readDate } from '@/common/dates'
import { roomStates } from '@/common/roomStates'
import { useCountdown } from '../useCountdown'

/** How often it is asked for, in ms. */
const often = 10_000

/** An announced room begins without a word to those who wait for it: from its time on it is asked for now and then. */
export function useRoomStart(room: () => LiveRoom | undefined, ask: () => Promise<unknown>) {
  const asked = ref(0)
  const next = () => {
    const { status, estimateTime } = room() ?? {}
    return status === roomStates.announced
      ? Math.max(readDate(estimateTime)?.getTime() ?? 0, asked.value + often)
      : undefined
  }
  useCountdown(next, async () => {
    await ask()
    asked.value = Date.now()
  })
}
