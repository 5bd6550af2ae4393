import type { ListPage, PagingByNo } from '../reply'
import { json, post } from './endpoint'

/** A time frame of a flash sale, or the sale itself when it has none (`type` 0). Date-times are in local time. */
export interface TimeFrame {
  id: string
  marketingId: string
  startTime: string
  endTime: string
  type: number
}

export interface FlashSaleRow {
  id: string
  productImg: string
  productName: string
  /** Stock left in the sale. */
  seckillQuantity: number
  /** Prices are in fen. */
  retailPrice: number
  seckillPrice: number
}

export const flashSalesApi = {
  /** Returns a page of time frames, or the sale itself when it has none. */
  listActivityTimeFrame: post<ListPage<TimeFrame> | TimeFrame | null, PagingByNo & { activityId: string }>(
    '/api/common/activity/listActivityTimeFrame',
    json,
  ),
  listActivityProducts: post<
    ListPage<FlashSaleRow>,
    PagingByNo & { activityId: string; timeFrameId: string | null }
  >('/api/common/activity/product/list', json),
}
