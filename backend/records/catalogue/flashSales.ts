import { day, hour } from '../../dates'
import type { createGoods, Goods, Sku } from './goods'
import type { Stocked } from './stock'

export interface TimeFrame {
  id: string
  startsAt: number
  endsAt: number
}

/** Goods of a flash sale: they have a price and a stock of their own. */
export interface FlashItem extends Stocked {
  id: string
  saleId: string
  frame: TimeFrame
  goods: Goods
  sku: Sku
  /** In fen. */
  price: number
}

export interface FlashSale {
  id: string
  name: string
  /** A sale without frames runs as a whole. */
  framed: boolean
  frames: TimeFrame[]
}

const favourites = [
  '赤霞干红葡萄酒',
  '红颜草莓',
  '降噪头戴耳机',
  '抱抱熊公仔',
  '稻花香大米',
  '云感缓震跑鞋',
  '手工黄油曲奇',
  '珐琅铸铁炖锅',
  '丝绒雾面口红',
  '三秒速开帐篷',
  '明前龙井',
  '声波电动牙刷',
  '法式碎花连衣裙',
]

/** One frame is over, one runs, the next follow today and on the coming days. */
export function createFlashSales({ all, named }: ReturnType<typeof createGoods>, now: number) {
  const items: FlashItem[] = []
  const daily: FlashSale = { id: '1', name: '每日限时秒杀', framed: true, frames: framesAround(now) }
  const weekend: FlashSale = {
    id: '2',
    name: '清仓限时秒杀',
    framed: false,
    frames: [{ id: '20', startsAt: now - day, endsAt: now + 3 * day }],
  }

  function offer(sale: FlashSale, frame: TimeFrame, offered: Goods[], part: number) {
    for (const [place, goods] of offered.entries()) {
      const sku = goods.skus[0]
      if (!sku) continue
      const price = Math.floor((sku.price * part) / 10_000) * 100 - 10
      const stock = place % 6 === 5 ? 0 : 3 + ((place * 37 + 25) % 90)
      items.push({
        id: `${frame.id}${100 + place}`,
        saleId: sale.id,
        frame,
        goods,
        sku,
        price,
        stock,
        sold: 40 + place * 13,
      })
    }
  }

  const ordinary = all.filter(
    ({ state, productType, salesModeId, franchise }) =>
      state === 'selling' && productType === 0 && !salesModeId && !franchise,
  )
  for (const [place, frame] of daily.frames.entries()) {
    const isRunning = frame.startsAt <= now && now < frame.endsAt
    const goods = isRunning
      ? favourites.flatMap((name) => named(name) ?? [])
      : ordinary.filter((_, index) => index % 17 === place)
    offer(daily, frame, goods, 70)
  }
  for (const frame of weekend.frames)
    offer(
      weekend,
      frame,
      ordinary.filter((_, index) => index % 15 === 7),
      60,
    )

  return {
    /** The first is on the home tab. */
    all: [daily, weekend],
    items,
    byId: (id: string | undefined) => items.find((item) => item.id === id),
    isRunning: ({ frame }: FlashItem) => frame.startsAt <= Date.now() && Date.now() < frame.endsAt,
  }
}

function framesAround(now: number): TimeFrame[] {
  const midnight = new Date(now).setHours(24, 0, 0, 0)
  const thisHour = now - (now % hour)
  // It ends with the day at the latest, unless the day is nearly over.
  const until = midnight - now > hour / 2 ? Math.min(thisHour + 2 * hour, midnight - 1000) : midnight + hour
  const frame = (startsAt: number, endsAt: number) => ({ startsAt, endsAt })
  const frames = [frame(thisHour - 3 * hour, thisHour - hour), frame(thisHour - hour, until)]
  if (midnight - until > hour) frames.push(frame(until, Math.min(until + 3 * hour, midnight - 1000)))
  for (const time of [8, 12, 16, 20, 32])
    frames.push(frame(midnight + time * hour, midnight + (time + 3) * hour))
  return frames.map((each, index) => ({ id: String(11 + index), ...each }))
}
