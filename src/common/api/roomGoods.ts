import { jsonType } from '@/kit'
import { json, platform, post } from './endpoint'
import type { LiveRoom } from './liveRooms'

const utf8Json = { contentType: `${jsonType};charset=utf-8` }

/** A goods item on a room's shelf. */
export interface RoomGoods {
  id: string
  productId: string
  productName: string
  imgUrl: string
  /** In yuan. */
  price: number
  count: number
  salesVolume: number
  /** The anchor is explaining it. */
  introduce: 0 | 1 | boolean
  shopId?: string
}

/** The goods that an anchor explains. */
export interface ExplainedGoods {
  /** Of the goods; `liveGoodsId` is that of the shelf. */
  id: string
  liveGoodsId: string
  imageUrl: string
  name: string
  price: number
}

/** What the mall keeps of live rooms: their goods, and who waits for their start. Its codes are texts: "200". */
export const roomGoodsApi = {
  listAnchorGoods: post<RoomGoods[] | null, { dreamerLiveNo: string }>('/api/common/listAnchorGoods', json),
  getIntroduceGoods: post<ExplainedGoods | null, { dreamerLiveNo: string }>(
    '/api/common/liveGoods/getIntroduceGoods',
    json,
  ),
  /** `id` is that of the shelf. */
  beginIntroduce: platform<unknown, { id: string }>('/api/common/liveGoods/beginIntroduce', utf8Json),
  closeIntroduce: platform<unknown, { id: string }>('/api/common/liveGoods/closeIntroduce', utf8Json),
  /** What a room has sold. */
  getOrderStats: platform<
    { totalAmount: string; orderNumber: number; userNumber: number } | null,
    { roomNo: string }
  >('/api/common/liveGoods/orderStats', utf8Json),

  getReservationState: post<boolean, { id: string }>('/api/live/getReservationState', json),
  reservationLive: post<
    unknown,
    {
      anchorId: string
      anchorName: string
      roomDescribe: string
      roomId: string
      roomName: string
      roomNumber: LiveRoom['no']
      roomTime: string
      type: 2
      registrationId: string
    }
  >('/api/live/reservationLive', json),
  cancelReservationLive: post<unknown, { id: string }>('/api/live/cancelReservationLive', json),
}
