import type { EnteredRoom, LiveRoom } from '@/common/api/liveRooms'
import { partsOf } from '@/common/lists'
import { readRecord } from '@/common/readRecord'
import { isRunning, stateOf } from '@/common/roomStates'

/** Returns the video URLs of a finished broadcast, if it can be replayed. */
export const videosOf = (room: LiveRoom) =>
  !isRunning(stateOf(room)) && room.playbackStatus ? partsOf(room.videoUrls) : []
/** Returns the stream URL of a live room, if the server sent one. */
export const streamOf = ({ pullUrl }: Pick<EnteredRoom, 'pullUrl'>) =>
  readRecord<{ rtmp?: string }>(pullUrl ?? '')?.rtmp
