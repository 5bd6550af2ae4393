import type { PagingByNo } from '../reply'
import type { LiveRoomStatus } from '../roomStates'
import { currentUser, type LiveAccount } from '../signIn/user'
import { withLoading, accountIdAs, withAccountId, portal } from './endpoint'

/** A live room in lists. */
export interface LiveRoom {
  id: string
  /** Its number, by which all requests name it: as `no`, `roomNo` or `dreamerLiveNo`. */
  no: string
  name?: string
  description: string
  status: LiveRoomStatus
  ownerId: string
  ownerName: string
  ownerPhoto: string
  coverUrl: string
  bgUrl: string
  shareUrl: string
  /** "2026-05-20T16:16:00": the announced start; empty for a room that began at once. */
  estimateTime: string
  createdTime: string
  beginTime: string
  endTime: string
  watchNum: number
  /** It can be watched again, at these addresses, joined by commas. */
  playbackStatus: boolean
  videoUrls?: string | null
}

/** The same with its picture, for anybody who has its number. */
export interface VisitedRoom extends LiveRoom {
  /** Where it plays, as JSON: {"rtmp": "…"}. */
  pullUrl?: string | null
}

/** How many have come, how lively it is, and its likes. */
export interface RoomCounts {
  totalPeople: number
  totalPopularity: number
  givNum: number
}

/** The same for who has entered it. */
export interface EnteredRoom extends VisitedRoom, RoomCounts {
  /** The line of its messages, and the viewer's signature for it. */
  imGroupId: string
  userSig: string
  /** 1: gifts are open. */
  rewardSwitch: '0' | '1' | 0 | 1
  /** The viewer may not write. */
  result: boolean
  isFollow: boolean
}

/** What a room has brought. Times are in ms. */
export interface RoomFigures {
  livingTime: number
  watchTime: number
  watchNum: number
  givNum: number
  shareNum: number
  commentNum: number
  givers: number
  /** What its gifts are worth, in fen. */
  giftNum: number
  fansCount: number
  reservationNum: number
}

/** A viewer's message that stands on top of the room for a while. */
export interface RoomBoard {
  accountAvatar: string
  accountName: string
  message: string
  endTime: string
  /** In minutes; from 1440 on it never ends. */
  stickTime: number
}

const entering = {
  userFields: ({ accountId, accountName, accountAvatar }: LiveAccount) => ({
    userId: accountId,
    audienceId: accountId,
    accountId,
    userName: accountName,
    userPhoto: accountAvatar,
  }),
}
const asViewer = ({ accountId, accountName, accountAvatar }: LiveAccount) => ({
  userId: accountId,
  nickName: accountName,
  accountAvatar,
})

/** Live rooms, as their viewers know them. */
export const liveRoomsApi = {
  /** Guests may look. The next page begins after the `createdTime` of the last room. */
  listForAudience: portal<LiveRoom[] | null, PagingByNo & { createdTime: string; ownerId: '' }>(
    '/portal/liveRoom/listForAudience',
    { withAuth: false, timeout: 6000 },
  ),
  searchRooms: portal<LiveRoom[] | null, { ownerName: string }>(
    '/portal/liveRoom/listForAudience',
    withAccountId,
  ),
  /** The user's own running room. */
  getLiving: portal<LiveRoom | null>('/portal/liveRoom/getLiving', accountIdAs('ownerId')),
  /** The running room of a virtual anchor, if there is one. */
  getIsRunningVirtualByNo: portal<{ no: string; ownerId: string } | null>(
    '/portal/liveRoom/getIsRunningVirtualByNo',
    withLoading,
  ),

  /** What a guest sees of a room. */
  visitRoom: portal<VisitedRoom | null, { no: string }>('/portal/liveRoom/visit', { withAuth: false }),
  enterRoom: portal<EnteredRoom | null, { no: string; followAccountId?: string }>(
    '/portal/liveRoom/enter',
    entering,
  ),
  /** The same for who is inside, and may have missed something. */
  followRoom: portal<EnteredRoom | null, { no: string; followAccountId?: string }>('/portal/liveRoom/enter', {
    ...entering,
    quiet: true,
  }),
  /** The line of the room has taken the viewer in. */
  joinRoom: portal<unknown, { roomNo: string }>('/portal/livingUserCount/join', {
    ...accountIdAs('audienceId'),
    quiet: true,
  }),
  /** Every five minutes. */
  keepWatching: portal<unknown, { no: string }>('/portal/livingUserCount/watch', {
    userFields: asViewer,
    quiet: true,
  }),
  /** How many likes the viewer has given since the last time. */
  likeRoom: portal<unknown, { roomNo: string; count: number }>('/portal/livingCount/give', {
    userFields: ({ accountId }) => ({
      accountId,
      userName: currentUser()?.nickname,
      userPhoto: currentUser()?.avatar,
    }),
    quiet: true,
  }),
  getBoard: portal<RoomBoard | null, { roomNo: string }>('/portal/liveRoom/getBulletScreenStick', {
    quiet: true,
  }),
  getFigures: portal<RoomFigures | null, { roomNo: string }>('/portal/livingCount/get'),
  /** The room has been shared. */
  shareRoom: portal<unknown, { roomNo: string }>('/portal/liveShear/sharePullFlowReport', {
    ...accountIdAs('shareAccountId'),
    quiet: true,
  }),

  pageWatched: portal<
    { records: (LiveRoom & { watchHistoryTime: string })[]; total: number } | null,
    PagingByNo
  >('/portal/liveWatchHistory/getWatchList', accountIdAs('userId', 'accountId')),
  clearWatched: portal<unknown>('/portal/liveWatchHistory/clearLiveWatch', withAccountId),
}
