import type { EnteredRoom, LiveRoom } from '@/common/api/liveRooms'
import { partsOf } from '@/common/lists'
import { readRecord } from '@/common/readRecord'
import { isRunning } from '@/common/roomStates'

/** Returns the video URLs of a finished broadcast, if it can be replayed. */
export const videosOf = ({ status, playbackStatus, videoUrls }: LiveRoom) =>
  !isRunning(status) && playbackStatus ? partsOf(videoUrls) : []
/** Returns the stream URL of a live room, if the server sent one. */
export const streamOf = ({ pullUrl }: Pick<EnteredRoom, 'pullUrl'>) =>
  readRecord<{ rtmp?: string }>(pullUrl ?? '')?.rtmp
