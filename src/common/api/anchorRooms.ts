import type { ListPage, PagingByNo } from '../reply'
import type { LiveRoomStatus } from '../roomStates'
import type { LiveAccount } from '../signIn/user'
import { accountIdAs, portalWithCodes, withAccountId } from './endpoint'
import type { LiveRoom, RoomCounts } from './liveRooms'

/** A live room as returned to its anchor. */
export interface AnchorRoom extends LiveRoom, RoomCounts {
  /** The URL the anchor's video is pushed to. */
  pushUrl: { rtmp: string }
  /** The room's chat group. Missing until it has been created. */
  imGroupId?: string
}

type RoomFields = Pick<LiveRoom, 'bgUrl' | 'coverUrl' | 'description' | 'name' | 'shareUrl'>

export interface MutedViewer {
  id: string
  audienceId: string
  audienceName: string
  audiencePhoto: string
  roomNo: string
}

/** A user who has watched a room. */
export interface RoomViewer {
  id: string
  accountId: string
  userName: string
  userUrl: string
  /** In ms. */
  watchTime: number
}

/** All these requests also succeed with the codes 8100 and 8011. */
const portal = portalWithCodes

const asOwner = ({ accountId, accountName, accountAvatar }: LiveAccount) => ({
  ownerId: accountId,
  ownerName: accountName,
  ownerPhoto: accountAvatar,
})

/** Requests of an anchor about their own rooms. */
export const anchorRoomsApi = {
  /** All rooms, also those held under an earlier name. */
  listRooms: portal<AnchorRoom[] | null, PagingByNo>('/portal/liveRoom/list', accountIdAs('ownerId')),
  listCurrentRooms: portal<
    AnchorRoom[] | null,
    PagingByNo & { statusList: LiveRoomStatus[]; isApp: true; createdTime?: '' }
  >('/portal/liveRoom/list', {
    userFields: ({ accountId, accountName }) => ({ ownerId: accountId, ownerName: accountName }),
  }),
  getRoom: portal<AnchorRoom | null, { no: string; followAccountId: string }>(
    '/portal/liveRoom/getByNo',
    withAccountId,
  ),
  /** Like `getRoom`, for background refreshes: failures are not shown. */
  refreshRoom: portal<AnchorRoom | null, { no: string; followAccountId: string }>(
    '/portal/liveRoom/getByNo',
    {
      ...withAccountId,
      quiet: true,
    },
  ),
  /** Creates a room that starts at once. */
  createRoom: portal<unknown, RoomFields & { estimateTime: '' }>('/portal/liveRoom/createTimely', {
    userFields: asOwner,
  }),
  /** Creates a room that starts at `estimateTime`: "2026-05-20T16:16:00". */
  announceRoom: portal<unknown, RoomFields & { estimateTime: string }>('/portal/liveRoom/createNotice', {
    userFields: asOwner,
  }),
  updateRoom: portal<unknown, RoomFields & { no: string }>('/portal/liveRoom/updateByNo'),
  cancelNotice: portal<unknown, { no: string }>('/portal/liveRoom/cancelNotice'),
  /** Quiet: callers retry both until a response arrives. */
  pauseRoom: portal<unknown, { no: string }>('/portal/liveRoom/pause', { quiet: true }),
  finishRoom: portal<unknown, { no: string }>('/portal/liveRoom/finish', { quiet: true }),
  deleteRoom: portal<unknown, { no: string }>('/portal/liveRoom/delete'),

  /** Creates the room's chat group. `importToIm` then returns the anchor's signature for it. */
  generateImGroup: portal<{ imGroupId: string } | null, { no: string }>('/portal/liveRoom/generateImGroup', {
    quiet: true,
  }),
  importToIm: portal<{ userSig: string } | null, { userName: string; userPhoto: string }>(
    '/portal/user/importToIm',
    { ...accountIdAs('userId'), quiet: true },
  ),
  getHeadcount: portal<{ totalPeople: number } | null, { roomNo: string; pageNo: 0 }>(
    '/portal/livingCount/getRoomHeadcountAndInviteRanking',
    { quiet: true },
  ),

  muteViewer: portal<
    unknown,
    {
      audienceId: string
      audienceName: string
      audiencePhoto: string
      operatorName: string
      operatorType: 1
      roomName: string
      roomNo: string
    }
  >('/portal/silence/save', accountIdAs('operatorId')),
  listMuted: portal<MutedViewer[] | null, PagingByNo & { roomName: string; roomNo: string }>(
    '/portal/silence/page',
  ),
  unmuteViewer: portal<unknown, { audienceId: string; roomNo: string }>('/portal/silence/delete'),

  listViewers: portal<RoomViewer[] | null, PagingByNo & { roomNo: string; userName: string }>(
    '/portal/livingUserCount/list',
  ),
  /** Totals of all the anchor's rooms. */
  getAnchorFigures: portal<{ fansCount: number; totalLiveCount: number; totalViewerCount: number } | null>(
    '/portal/accountInfo/getAccountCount',
    withAccountId,
  ),
  listFans: portal<
    ListPage<{ accountId: string; accountName: string; accountAvatar: string; updateTime: string }>,
    PagingByNo
  >('/portal/accountInfo/getFansList', withAccountId),
}
