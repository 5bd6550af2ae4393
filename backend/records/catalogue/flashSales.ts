import { midnight, inMallTime } from '../../../src/common/dates'
import { day, hour, minute } from '../../dates'
import type { createGoods, Goods, Sku } from './goods'
import type { Stocked } from './stock'

export interface TimeFrame {
  id: string
  startsAt: number
  endsAt: number
  items: FlashItem[]
}

/** Goods in a flash sale, with their own price and stock. */
export interface FlashItem extends Stocked {
  id: string
  frame: TimeFrame
  goods: Goods
  sku: Sku
  /** In fen. */
  price: number
}

export interface FlashSale {
  id: string
  name: string
  /** A sale without time frames runs as a whole. */
  framed: boolean
  /** Current time frames. A daily sale also lists today's past frames and those of tomorrow. */
  readonly frames: TimeFrame[]
}

interface Plan {
  id: string
  name: string
  framed: boolean
  /** Start and end of each time frame. */
  times: (now: number) => [startsAt: number, endsAt: number][]
  /** Sale price in percent of the original price. */
  part: number
}

/** Each time frame lasts until the next one starts, the last one until midnight. */
const hours = [0, 8, 10, 12, 14, 16, 18, 20, 22]
const lastSecond = (end: number) => end - 1000

const plans: Plan[] = [
  {
    id: '1',
    name: '每日限时秒杀',
    framed: true,
    times: (now) =>
      [midnight(now), midnight(now, 1)].flatMap((today) =>
        hours.map((from, index): [number, number] => [
          today + from * hour,
          lastSecond(today + (hours[index + 1] ?? 24) * hour),
        ]),
      ),
    part: 70,
  },
  {
    id: '2',
    name: '清仓限时秒杀',
    framed: false,
    // Three days each, repeated without a break.
    times(now) {
      const gone = Math.round((midnight(now) - midnight(0)) / day) % 3
      return [[midnight(now, -gone), lastSecond(midnight(now, 3 - gone))]]
    },
    part: 60,
  },
  {
    id: '3',
    name: '周末限时秒杀',
    framed: false,
    times(now) {
      const weekday = inMallTime(now).getUTCDay()
      const saturday = weekday ? 6 - weekday : -1
      return [[midnight(now, saturday), lastSecond(midnight(now, saturday + 2))]]
    },
    part: 50,
  },
]

/** Today's flash sales, whatever the date. */
export function createFlashSales({ all: goods }: ReturnType<typeof createGoods>) {
  const ordinary = goods.filter(
    ({ state, productType, salesModeId, franchise }) =>
      state === 'selling' && productType === 0 && !salesModeId && !franchise,
  )
  /** Created on first use and kept, so that sold items stay sold. */
  const frames = new Map<string, TimeFrame>()

  function frameOf({ id: saleId, part }: Plan, [startsAt, endsAt]: [number, number]) {
    const id = `${saleId}${startsAt / minute}`
    const existing = frames.get(id)
    if (existing) return existing
    const frame: TimeFrame = { id, startsAt, endsAt, items: [] }
    // Each time frame offers different goods from all categories.
    const turn = Math.floor(startsAt / hour) % 13
    const offered = ordinary.filter((_, index) => index % 13 === turn)
    frame.items = offered.map((goods, place) => offer(frame, goods, place, part))
    frames.set(id, frame)
    return frame
  }

  const all = plans.map((plan): FlashSale => ({
    id: plan.id,
    name: plan.name,
    framed: plan.framed,
    get frames() {
      return plan.times(Date.now()).map((times) => frameOf(plan, times))
    },
  }))
  const openFrames = () => all.flatMap((sale) => sale.frames)

  return {
    /** The first sale is shown on the home tab. */
    all,
    /** Includes items of past sales. */
    get items() {
      openFrames()
      return [...frames.values()].flatMap((frame) => frame.items)
    },
    byId(id: string | undefined) {
      return this.items.find((item) => item.id === id)
    },
    isRunning: ({ frame }: FlashItem) => isRunning(frame),
  }
}

export const isRunning = ({ startsAt, endsAt }: TimeFrame) => startsAt <= Date.now() && Date.now() < endsAt

function offer(frame: TimeFrame, goods: Goods, place: number, part: number): FlashItem {
  const sku = goods.skus[0]
  if (!sku) throw new Error(`There is nothing to buy of ${goods.name}`)
  return {
    id: `${frame.id}${10 + place}`,
    frame,
    goods,
    sku,
    price: Math.floor((sku.price * part) / 10_000) * 100 - 10,
    stock: place % 6 === 5 ? 0 : 3 + ((place * 37 + 25) % 90),
    sold: 40 + place * 13,
  }
}
