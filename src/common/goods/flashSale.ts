import { addressOf } from '@/kit'
import { readDate } from '../dates'
import { serverNow } from '../serverClock'

/** The time frame of flash sale goods. Sales without time frames have no frame id. */
export interface FlashHours {
  frameId: string | null
  startTime: string
  endTime: string
}

/** The goods page for a flash sale item. The address contains whether the sale was running when the item was tapped. */
export function flashGoodsAddress(id: string, { frameId, startTime, endTime }: FlashHours) {
  const [start, end] = [readDate(startTime), readDate(endTime)]
  const now = serverNow()
  const isRunning = start && end && +start <= now && now <= +end
  return addressOf('/pages_goods/detail', { id, t: 2, d: isRunning ? 1 : 0, m: frameId ?? 'null' })
}
