/*
 * Checks the rules of stock, coupons and flash sales, and the consistency of the catalogue's own
 * data. Tests that depend on the date set a fake clock before they create the catalogue, and give
 * times with the offset +08:00 so that the machine's time zone doesn't matter. The last tests scan
 * the whole catalogue, so they also cover goods, shops and links added later.
 */
import { existsSync } from 'node:fs'
import { afterEach, expect, it, vi } from 'vitest'
import { findRoute } from '@/app/routes'
import { readDate } from '@/common/dates'
import { timeText } from '../../dates'
import { createCatalogue } from '.'
import { couponDiscount, isExpired, type Coupon } from './coupons'
import { isRunning } from './flashSales'
import { isOpen } from './shops'
import { returnStock, takeStock } from './stock'

// Restores the real clock even after a failed test, so that a fixed time can't leak into the next
// one.
afterEach(() => vi.useRealTimers())

it('reserves all goods of an order or none, and returns them', () => {
  const apple = { stock: 5, sold: 10 }
  const pear = { stock: 1, sold: 0 }

  // Two lines of an order may refer to the same goods.
  const tooMuch = [
    { from: pear, count: 1 },
    { from: apple, count: 3 },
    { from: apple, count: 3 },
  ]
  // Each line of 3 apples would fit into the stock of 5, but not both. The result is the very line
  // that could not be served.
  expect(takeStock(tooMuch)).toBe(tooMuch[2])
  // The pear and the first 3 apples have been given back, or were never taken.
  expect([apple, pear]).toEqual([
    { stock: 5, sold: 10 },
    { stock: 1, sold: 0 },
  ])

  const order = [
    { from: apple, count: 5 },
    { from: pear, count: 1 },
  ]
  expect(takeStock(order)).toBeUndefined()
  expect([apple.stock, apple.sold, pear.stock]).toEqual([0, 15, 0])
  returnStock(order)
  expect([apple.stock, apple.sold, pear.stock]).toEqual([5, 10, 1])
})

// Each row has the terms, the price of the order and the expected discount. With 85 percent the
// buyer saves 15% of 19,990, which is 2,998.5 and counts as 2,999.
it.each([
  ['a fixed amount', { from: 5000, off: 500 }, 5000, 500],
  ['a percentage', { from: 10_000, percent: 85 }, 19_990, 2999],
  ['nothing below its minimum', { from: 5000, off: 500 }, 4999, 0],
  ['at most the price of the order', { from: 0, off: 500 }, 300, 300],
])('a coupon takes %s', (_, terms, amount, discount) => {
  const coupon: Coupon = { id: '1', shopId: '1', startsAt: 0, left: 1, ...terms }
  expect(couponDiscount(coupon, amount)).toBe(discount)
})

it.each(['00:05', '09:30', '22:40', '23:58'])('keeps flash sales running for days: at %s', (time) => {
  vi.useFakeTimers({ now: new Date('2026-05-20T13:00:00+08:00') })
  const { flashSales, coupons, homeContent } = createCatalogue()
  // An item from the day of creation, to be looked up again 30 days later.
  const first = flashSales.items[0]
  // The catalogue is not created again: its sales, coupons and advertisement have to move along
  // with the clock. The times lie close to midnight and in between, where a gap or an overlap of
  // frames would show.
  vi.setSystemTime(new Date(`2026-06-19T${time}:00+08:00`))

  const [daily, clearance] = flashSales.all
  const frames = daily?.frames ?? []
  const running = frames.filter((frame) => isRunning(frame))
  expect(running).toHaveLength(1)
  expect(frames.some(({ startsAt }) => startsAt > Date.now())).toBe(true)
  expect(clearance?.frames.map(isRunning)).toEqual([true])
  expect(coupons.all.filter(isExpired)).toEqual([])
  expect(readDate(homeContent.ad.endTime)?.getTime()).toBeGreaterThan(Date.now())

  const [item] = running[0]?.items ?? []
  if (!item || !first) throw new Error('The sale has no goods')
  // A purchase reduces the item's stock for good, and orders of past sales still find their goods.
  item.stock--
  // This compares by identity: reading the frames again must give the same object, or the reduced
  // stock would be lost.
  expect(daily?.frames.flatMap(({ items }) => items)).toContain(item)
  expect(flashSales.byId(first.id)).toBe(first)
  // The end is exclusive: at endsAt itself the item is no longer on sale.
  vi.setSystemTime(item.frame.endsAt)
  expect(flashSales.isRunning(item)).toBe(false)
})

// Wednesday and Saturday lead to Saturday the 23rd. Sunday still belongs to the weekend that began
// the day before, and Monday moves on to the 30th.
it.each([
  ['2026-05-20', '2026-05-23'],
  ['2026-05-23', '2026-05-23'],
  ['2026-05-24', '2026-05-23'],
  ['2026-05-25', '2026-05-30'],
])('on %s, offers the weekend sale of %s', (today, saturday) => {
  vi.useFakeTimers({ now: new Date(`${today}T10:00:00+08:00`) })
  const [frame] = createCatalogue().flashSales.all[2]?.frames ?? []
  expect(frame && timeText(frame.startsAt)).toBe(`${saturday} 00:00:00`)
})

it('uses only pictures and page links that exist', () => {
  const { goods, shops, homeContent, feed } = createCatalogue()
  // As one text, the data can be searched for pictures and links at any depth.
  const text = JSON.stringify([goods.all, shops.all, homeContent, feed])
  // One picture may combine several emojis, whose codes are joined by an encoded comma.
  const emojis = [...text.matchAll(/emoji=([\da-f%C-]+)/gi)].flatMap(([, code = '']) => code.split('%2C'))
  const missing = [...new Set(emojis)].filter(
    (code) => !existsSync(`node_modules/@lobehub/fluent-emoji-3d/assets/${code}.webp`),
  )
  expect(missing).toEqual([])

  const links = [...text.matchAll(/"skip":"(\/[^"?]+)/g)].map(([, path = '']) => path)
  // Without this minimum, a renamed field would leave no links, and the next check would pass with
  // nothing to test.
  expect(links.length).toBeGreaterThan(20)
  expect(links.filter((path) => !findRoute(path))).toEqual([])

  const { banners, areas } = homeContent
  // Banners and areas name the same two fields differently, so both are reduced to pairs of type
  // and target.
  const targets = [
    ...banners.map((link) => [link.action_type, link.type_content]),
    ...areas.flatMap((area) => area.areaContentVos.map((link) => [link.type, link.typeContent])),
  ]
  expect(targets.filter(([type = '', id]) => [122, 123, 124].includes(Number(type)) && !id)).toEqual([])
})

it('has hundreds of goods in dozens of shops, without duplicates', () => {
  const { goods, shops } = createCatalogue()
  expect(goods.all.length).toBeGreaterThan(400)
  for (const values of [
    goods.all.map(({ id }) => id),
    goods.all.map(({ name }) => name),
    shops.all.map(({ id }) => id),
  ])
    expect(new Set(values).size).toBe(values.length)
  // Only open shops must have goods; a closed one may be empty.
  const open = shops.all.filter(isOpen)
  expect(open.filter(({ id }) => !goods.all.some(({ shopId }) => shopId === id))).toEqual([])
})
