import { expect, it } from 'vitest'
import { marketChannel, paidInMarket } from './channels'
import { moneyCap, moneyCount, unitCap } from './unitCaps'
import { isTrading } from './useTradeClock'

it.each([
  [1000, 100, 10],
  [1500, 100, 15],
  [2000, 100, 10, 0.3],
  [2000, 100, 20, 0.8],
  [100, 100, 0],
  [undefined, 100, Infinity],
  [0, 100, Infinity],
  [50_000, 100, 500, 0.999],
])('limits a payment of up to %s at a price of %s to %s units', (limit, price, most, draw = 0) => {
  expect(unitCap(limit, price, () => draw)).toBe(most)
})

it.each([
  [0, 3, 3, 1],
  [0, 1, 0, 1],
  [350, 5, 3, 3],
  [1_000_000, 5000, 5000, 1500],
])(
  'with goods money of %s and %i units left today, allows %i units and preselects %i',
  (money, today, most, first) => {
    expect(moneyCap(money, 100, today)).toBe(most)
    expect(moneyCount(money, 100, today)).toBe(first)
  },
)

const window = (from: string, to: string) => ({
  start_time: `2026-05-21 ${from}`,
  end_time: `2026-05-21 ${to}`,
})
const data = [window('09:30:00', '11:30:00'), window('13:00:00', '15:00:00')]
it.each([
  ['11:30:00', true],
  ['11:30:01', false],
  ['13:00:00', true],
])('reports at %s whether the market is open: %s', (clock, open) => {
  const now = Date.parse(`2026-05-21T${clock}+08:00`)
  expect(isTrading({ system_time: now, data }, now)).toBe(open)
  expect(isTrading({ system_time: now, data, isweek: true }, now)).toBe(false)
  expect(isTrading({ system_time: now }, now)).toBe(false)
})

it('defines all channels, including those that can no longer be used for payments', () => {
  const codes = [
    ...[1, 2, 3, 4, 21, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 43, 45, 46, 47, 49, 50, 51, 52],
    ...[53, 54, 55, 56, 116, 117, 120, 121],
  ]
  expect(codes).toHaveLength(34)
  expect(codes.filter((code) => !marketChannel(code).method)).toEqual([3, 46, 116, 117, 120, 121])
  expect(paidInMarket[34]).toBe('kelvoPay-快捷支付')
})
