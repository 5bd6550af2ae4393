import type { EnteredRoom, LiveRoom, LiveRoomStatus } from '@/common/api/liveRooms'
import { partsOf } from '@/common/lists'
import { readRecord } from '@/common/readRecord'

/** Somebody films, or will again in a moment. */
export const isLive = (status: LiveRoomStatus) => status >= 1 && status <= 3

/** What can be watched again of a room that is over. */
export const videosOf = ({ status, playbackStatus, videoUrls }: LiveRoom) =>
  !isLive(status) && playbackStatus ? partsOf(videoUrls) : []
/** Where a room plays while it is live, if its server says so. */
export const streamOf = ({ pullUrl }: Pick<EnteredRoom, 'pullUrl'>) =>
  readRecord<{ rtmp?: string }>(pullUrl ?? '')?.rtmp

const why: Partial<Record<LiveRoomStatus, string>> = {
  0: '直播预告',
  2: '主播断线了',
  3: '直播中断',
  6: '禁流中',
}

/** Why nobody can be given a gift, or be reported, in a room; nothing where he can. */
export const refusalIn = (status: LiveRoomStatus, what: '打赏' | '举报') =>
  why[status] && `${why[status]},无法${what}`
