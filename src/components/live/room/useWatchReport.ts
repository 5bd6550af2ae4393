import { onScopeDispose, watch } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { liveRoomsApi, type EnteredRoom } from '@/common/api/liveRooms'
import { isRunning } from '@/common/roomStates'
import type { Room } from './useRoom'

const reportInterval = 300_000

/**
 * Reports to the server that the user has joined the room's chat group, and that they are watching for as long as the
 * room is live.
 */
export function useWatchReport(room: EnteredRoom, { line }: Room) {
  const { joinRoom, reportWatching } = useApi(liveRoomsApi)
  if (!isRunning(room.status)) return
  const hasJoined = () => line.state === 'open'
  watch(hasJoined, () => void joinRoom({ roomNo: room.no }), { once: true })
  const report = () => {
    if (isRunning(room.status)) void reportWatching({ no: room.no })
    else clearInterval(timer)
  }
  const timer = setInterval(report, reportInterval)
  report()
  onScopeDispose(() => clearInterval(timer))
}
