import { existsSync } from 'node:fs'
import { afterEach, expect, it, vi } from 'vitest'
import { findRoute } from '@/app/routes'
import { createCatalogue } from '.'
import { couponDiscount, type Coupon } from './coupons'
import { returnStock, takeStock } from './stock'

afterEach(() => vi.useRealTimers())

it('takes all goods of an order or none, and gives them back', () => {
  const apple = { stock: 5, sold: 10 }
  const pear = { stock: 1, sold: 0 }

  // Two lines of an order may name the same goods.
  const tooMuch = [
    { from: pear, count: 1 },
    { from: apple, count: 3 },
    { from: apple, count: 3 },
  ]
  expect(takeStock(tooMuch)).toBe(tooMuch[2])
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

it.each([
  ['an amount off', { from: 5000, off: 500 }, 5000, 500],
  ['a part of the price', { from: 10_000, percent: 85 }, 19_990, 2999],
  ['nothing below the amount to spend', { from: 5000, off: 500 }, 4999, 0],
  ['no more than the order', { from: 0, off: 500 }, 300, 300],
])('a coupon takes %s', (_, terms, amount, discount) => {
  const coupon: Coupon = { id: '1', shopId: '1', startsAt: 0, left: 1, ...terms }
  expect(couponDiscount(coupon, amount)).toBe(discount)
})

it.each(['00:05', '09:30', '22:40', '23:58'])(
  'has one flash sale running at %s, and more to come',
  (time) => {
    vi.useFakeTimers({ now: new Date(`2026-05-20T${time}:00`) })
    const { flashSales } = createCatalogue()
    const frames = flashSales.all[0]?.frames ?? []
    const now = Date.now()
    const running = frames.filter(({ startsAt, endsAt }) => startsAt <= now && now < endsAt)
    expect(running).toHaveLength(1)
    expect(frames.some(({ endsAt }) => endsAt <= now)).toBe(true)
    expect(frames.some(({ startsAt }) => startsAt > now)).toBe(true)

    const item = flashSales.items.find(({ frame }) => frame === running[0])
    if (!item) throw new Error('The running sale has no goods')
    expect(flashSales.isRunning(item)).toBe(true)
    vi.setSystemTime(item.frame.endsAt)
    expect(flashSales.isRunning(item)).toBe(false)
  },
)

it('shows only pictures that exist, and links only to pages that exist', () => {
  const { goods, shops, homeContent, feed } = createCatalogue()
  const text = JSON.stringify([goods.all, shops.all, homeContent, feed])
  const emojis = [...text.matchAll(/emoji=([\da-f%C-]+)/gi)].flatMap(([, code = '']) => code.split('%2C'))
  const missing = [...new Set(emojis)].filter(
    (code) => !existsSync(`node_modules/@lobehub/fluent-emoji-3d/assets/${code}.webp`),
  )
  expect(missing).toEqual([])

  const links = [...text.matchAll(/"skip":"(\/[^"?]+)/g)].map(([, path = '']) => path)
  expect(links.length).toBeGreaterThan(20)
  expect(links.filter((path) => !findRoute(path))).toEqual([])

  const { banners, areas } = homeContent
  const targets = [
    ...banners.map((link) => [link.action_type, link.type_content]),
    ...areas.flatMap((area) => area.areaContentVos.map((link) => [link.type, link.typeContent])),
  ]
  expect(targets.filter(([type = '', id]) => ['122', '123', '124'].includes(type) && !id)).toEqual([])
})
