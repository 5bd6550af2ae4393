import type { EnteredRoom, LiveRoom } from '@/common/api/liveRooms'
import { partsOf } from '@/common/lists'
import { readRecord } from '@/common/readRecord'
import { isRunning } from '@/common/roomStates'

/** The addresses at which a room that is over can be watched again. */
export const videosOf = ({ status, playbackStatus, videoUrls }: LiveRoom) =>
  !isRunning(status) && playbackStatus ? partsOf(videoUrls) : []
/** The address of a live room's stream, if the server sent one. */
export const streamOf = ({ pullUrl }: Pick<EnteredRoom, 'pullUrl'>) =>
  readRecord<{ rtmp?: string }>(pullUrl ?? '')?.rtmp
