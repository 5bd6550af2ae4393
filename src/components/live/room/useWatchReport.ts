import { onScopeDispose } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { liveRoomsApi, type EnteredRoom } from '@/common/api/liveRooms'
import { isRunning } from '@/common/roomStates'

const reportInterval = 300_000

/** Reports to the server that the user is watching, for as long as the room is live. */
export function useWatchReport(room: EnteredRoom) {
  const { joinRoom, reportWatching } = useApi(liveRoomsApi)
  if (!isRunning(room.status)) return
  void joinRoom({ roomNo: room.no })
  const report = () => {
    if (isRunning(room.status)) void reportWatching({ no: room.no })
    else clearInterval(timer)
  }
  const timer = setInterval(report, reportInterval)
  report()
  onScopeDispose(() => clearInterval(timer))
}
