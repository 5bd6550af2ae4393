import { jsonType } from '@/kit'
import { json, platform, post, quiet } from './endpoint'
import type { LiveRoom } from './liveRooms'

const utf8Json = { contentType: `${jsonType};charset=utf-8` }

/** Goods on a room's shelf. */
export interface RoomGoods {
  id: string
  productId: string
  productName: string
  imgUrl: string
  /** In yuan. */
  price: number
  count: number
  salesVolume: number
  /** Whether the anchor is presenting the goods. */
  introduce: boolean
  shopId?: string
}

/** The goods that the anchor is presenting. */
export interface ExplainedGoods {
  /** `id` is the goods' id, `liveGoodsId` the id of the entry on the shelf. */
  id: string
  liveGoodsId: string
  imageUrl: string
  name: string
  price: number
}

/** The mall's data for live rooms: goods and reservations. Codes are strings: "200". */
export const roomGoodsApi = {
  listAnchorGoods: post<RoomGoods[] | null, { dreamerLiveNo: string }>('/api/common/listAnchorGoods', json),
  getIntroduceGoods: post<ExplainedGoods | null, { dreamerLiveNo: string }>(
    '/api/common/liveGoods/getIntroduceGoods',
    json,
  ),
  /** `id` is the id of the entry on the shelf. */
  beginIntroduce: platform<unknown, { id: string }>('/api/common/liveGoods/beginIntroduce', utf8Json),
  closeIntroduce: platform<unknown, { id: string }>('/api/common/liveGoods/closeIntroduce', utf8Json),
  /** Sales of a room. `orderNumber` is a count here. Elsewhere it is an order's number, so it is not converted. */
  getOrderStats: platform<
    { totalAmount: string; orderNumber: number | string; userNumber: number } | null,
    { roomNo: string }
  >('/api/common/liveGoods/orderStats', { ...utf8Json, ...quiet }),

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
