import { addressOf } from '@/kit'
import { readDate } from '../dates'

/** The hours of goods in a flash sale. A sale without time frames has no frame id. */
export interface FlashHours {
  frameId: string | null
  startTime: string
  endTime: string
}

/** The page of goods in a flash sale; it is told whether they were on sale when they were tapped. */
export function flashGoodsAddress(id: string, { frameId, startTime, endTime }: FlashHours) {
  const [start, end] = [readDate(startTime), readDate(endTime)]
  const now = Date.now()
  const isRunning = start && end && +start <= now && now <= +end
  return addressOf('/pages_goods/detail', { id, t: 2, d: isRunning ? 1 : 0, m: frameId ?? 'null' })
}
