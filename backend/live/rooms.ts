import type { EnteredRoom, VisitedRoom } from '../../src/common/api/liveRooms'
import { isRunning, roomStates } from '../../src/common/roomStates'
import { openPaths } from '../../src/common/api/openPaths'
import { id, optional, text, unused } from '../accepts'
import type { LiveAccount } from '../records/liveAccounts'
import {
  type Call,
  form,
  liveAccountOf,
  liveSignedIn,
  ownAccount,
  ok,
  portal,
  recordsPage,
  refuse,
} from '../servers'
import { audienceOf } from './audience'
import { countsOf, groupOf, signatureFor, sendFigures } from './roomChannel'
import { watchedBy, type Room } from './records'
import { roomsOf } from './roomsOf'
import { figuresOf, momentOf, roomRecord } from './views'

/** Requests of viewers about live rooms. */

const gone = '直播间不存在'
export const roomOf = (c: Call) => {
  const { no, roomNo } = form(c)
  return roomsOf(c.var.world).byNo(no ?? roomNo)
}
/** Handles a request about the room that it names. */
export const withRoom =
  (answer: (c: Call, room: Room, me: LiveAccount) => Response | Promise<Response>) => (c: Call) => {
    const room = roomOf(c)
    return room ? answer(c, room, liveAccountOf(c)) : refuse(c, gone)
  }

portal.post('/portal/liveRoom/listForAudience', unused({ accountId: optional(id) }), (c) => {
  const {
    createdTime,
    ownerId,
    ownerName,
    pageNo = 1,
    pageSize = 20,
  } = form<{
    createdTime: string
    ownerId: string
    ownerName: string
    pageNo: number
    pageSize: number
  }>(c)
  const found = roomsOf(c.var.world)
    .all.filter(({ status }) => status !== roomStates.cancelled)
    .filter(({ owner }) => !ownerName || owner.name.includes(ownerName.trim()))
    .filter(({ owner }) => !ownerId || owner.id === ownerId)
    .map(roomRecord)
  const after = found.filter((room) => !createdTime || room.createdTime < createdTime)
  return ok(c, after.slice((pageNo - 1) * pageSize, pageNo * pageSize))
})

portal.post('/portal/liveRoom/getLiving', liveSignedIn, ownAccount('ownerId'), (c) => {
  const room = roomsOf(c.var.world).currentOf(liveAccountOf(c))
  return ok(c, room && isRunning(room.status) ? roomRecord(room) : null)
})

portal.post('/portal/liveRoom/getIsRunningVirtualByNo', (c) => {
  const room = roomsOf(c.var.world).all.find(({ status, video }) => status === roomStates.live && video)
  return ok(c, room ? { no: room.no, ownerId: room.owner.id } : null)
})

export const visited = (c: Call, room: Room): VisitedRoom => ({
  ...roomRecord(room),
  pullUrl: JSON.stringify({ rtmp: new URL(`/servers/live/${room.no}`, c.req.url).href }),
})
portal.post(openPaths.live.visitRoom, (c) => {
  const room = roomOf(c)
  if (!room || room.status === roomStates.cancelled) return refuse(c, gone)
  audienceOf(c.var.world)
  return ok(c, visited(c, room))
})

portal.post(
  openPaths.live.enterRoom,
  liveSignedIn,
  ownAccount('accountId', 'audienceId', 'userId'),
  unused({ followAccountId: optional(id), userName: text, userPhoto: text }),
  withRoom((c, room, me) => {
    const { world } = c.var
    if (room.status === roomStates.cancelled) return refuse(c, '主播已取消本次直播')
    if (room.owner !== me) roomsOf(world).viewer(room, me).forgotten = false
    audienceOf(world)
    const entered: EnteredRoom = {
      ...visited(c, room),
      ...countsOf(room),
      imGroupId: groupOf(room),
      userSig: signatureFor(world, me),
      rewardSwitch: room.takesGifts ? '1' : '0',
      result: room.muted.includes(me),
      isFollow: world.liveAccounts.isFollowing(me, room.owner),
    }
    return ok(c, entered)
  }),
)

portal.post(
  openPaths.live.joinRoom,
  liveSignedIn,
  ownAccount('audienceId'),
  withRoom((c) => ok(c)),
)
portal.post(
  openPaths.live.reportWatching,
  liveSignedIn,
  ownAccount('userId'),
  unused({ nickName: text, accountAvatar: text }),
  withRoom((c) => ok(c)),
)

portal.post(
  openPaths.live.likeRoom,
  liveSignedIn,
  ownAccount('accountId'),
  unused({ userName: text, userPhoto: text }),
  withRoom((c, room) => {
    const { count = 0 } = form<{ count: number }>(c)
    if (!Number.isInteger(count) || count < 1 || count > 10_000) return refuse(c, '点赞次数有误')
    room.likes += count
    sendFigures(c.var.world, room)
    return ok(c)
  }),
)

portal.post(
  openPaths.live.getPinnedMessage,
  liveSignedIn,
  withRoom((c, { board }) => ok(c, board ?? null)),
)
portal.post(
  '/portal/livingCount/get',
  liveSignedIn,
  withRoom((c, room) => ok(c, figuresOf(c.var.world, room))),
)

portal.post(
  '/portal/liveShear/sharePullFlowReport',
  liveSignedIn,
  ownAccount('shareAccountId'),
  withRoom((c, room) => {
    room.shares++
    return ok(c)
  }),
)

/** Returns the user's watch history, newest first. */
const historyOf = (c: Call) =>
  roomsOf(c.var.world)
    .all.flatMap((room) => {
      const viewer = room.viewers.get(liveAccountOf(c))
      return viewer && !viewer.forgotten ? [{ room, viewer }] : []
    })
    .sort((one, other) => other.viewer.at - one.viewer.at)

portal.post('/portal/liveWatchHistory/getWatchList', liveSignedIn, ownAccount('accountId', 'userId'), (c) => {
  const { pageNo, pageSize } = form(c)
  const rows = historyOf(c).map(({ room, viewer }) => ({
    ...roomRecord(room),
    watchHistoryTime: momentOf(viewer.at),
    watchTime: watchedBy(viewer),
  }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

portal.post('/portal/liveWatchHistory/clearLiveWatch', liveSignedIn, ownAccount('accountId'), (c) => {
  for (const { viewer } of historyOf(c)) viewer.forgotten = true
  return ok(c)
})
