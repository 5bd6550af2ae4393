import type { LiveRoom } from '@/common/api/liveRooms'
import { readDate } from '@/common/dates'
import { roomStates } from '@/common/roomStates'
import { useCountdown } from '../useCountdown'

/** Polls an announced room from its scheduled time on, since the server sends no event when the broadcast starts. */
export function useRoomStart(room: () => LiveRoom | undefined, refresh: () => Promise<unknown>) {
  const start = () => {
    const { status, estimateTime } = room() ?? {}
    return status === roomStates.announced ? (readDate(estimateTime)?.getTime() ?? 0) : undefined
  }
  useCountdown(start, refresh, { spread: true })
}
