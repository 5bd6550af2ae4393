import { jsonType } from '@/kit'
import type { ListPage, PagingByNo } from '../reply'
import { json, masked, platform, portal, post } from './endpoint'

const utf8Json = { contentType: `${jsonType};charset=utf-8` }

/** Live rooms, their goods and their viewers. */
export const liveApi = {
  listForAudience: portal<unknown[], object>('/portal/liveRoom/listForAudience', { withAuth: false }),
  /** The user's own running room. */
  getLiving: portal<unknown, { ownerId: string }>('/portal/liveRoom/getLiving'),
  /** The running room of a virtual anchor, if there is one. */
  getIsRunningVirtualByNo: portal<{ no: string; ownerId: string } | null>(
    '/portal/liveRoom/getIsRunningVirtualByNo',
    masked,
  ),
  getLivingCount: portal<unknown, { roomNo: string }>('/portal/livingCount/get'),
  listLivingUserCount: portal<ListPage<unknown>, PagingByNo & { roomNo: string; userName: string }>(
    '/portal/livingUserCount/list',
  ),

  listAnchorGoods: post<unknown[], { dreamerLiveNo: string }>('/api/common/listAnchorGoods', json),
  /** The goods that the anchor is explaining; nothing when there are none. */
  getIntroduceGoods: post<unknown, { dreamerLiveNo: string }>(
    '/api/common/liveGoods/getIntroduceGoods',
    json,
  ),
  beginIntroduce: platform<unknown, { id: string }>('/api/common/liveGoods/beginIntroduce', utf8Json),
  closeIntroduce: platform<unknown, { id: string }>('/api/common/liveGoods/closeIntroduce', utf8Json),

  reservationLive: post<
    unknown,
    {
      anchorId: string
      anchorName: string
      roomDescribe: string
      roomId: string
      roomName: string
      roomNumber: string
      roomTime: string
      type: 2
      registrationId: string
    }
  >('/api/live/reservationLive', json),
  cancelReservationLive: post<unknown, { id: string }>('/api/live/cancelReservationLive', json),
  getReservationState: post<unknown, { id: string }>('/api/live/getReservationState', json),
}
