import { effectScope } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { compactParams } from './compactParams'
import { formatDate, pickerDate, readDate } from './dates'
import { debounce } from './debounce'
import { decimalMath, roundTo } from './decimal'
import { uniqueBy } from './lists'
import { multiplyExact, numberPart } from './numbers'
import { paymentChannelNames } from './orders/paidWith'
import { orderStateText, pickupOrderStatus, shopOrderStatus } from './orders/states'
import { displayWidth, truncate, truncateByWidth } from './texts/text'
import { isVersionNewer } from './versions'

describe('numbers', () => {
  it.each([
    [0.125, 2, '0.12'],
    [0.135, 2, '0.14'],
    [5, 2, '5.00'],
    ['12.3456', 1, '12.3'],
    ['', 2, '0.00'],
  ])('rounds %s half to even', (value, places, text) => expect(roundTo(value, places)).toBe(text))

  it('computes money exactly', () => {
    expect(decimalMath.add(0.1, 0.2)).toBe('0.3')
    expect(decimalMath.add('1.10', '2.2')).toBe('3.30')
    expect(decimalMath.multiply('1.10', 2)).toBe('2.2')
    expect(decimalMath.divide(10, 3)).toBe(3.33333333)
    expect(() => decimalMath.divide(1, 0)).toThrow('Cannot divide by 0')
    expect(() => decimalMath.add('abc', 1)).toThrow('Parameter is not a number: abc')
    expect(multiplyExact(19.99, 100)).toBe(1999)
    expect(multiplyExact('12.345', 100)).toBe(1234.5)
    expect(multiplyExact(-0.5, 1.1)).toBe(-0.55)
  })

  it.each([
    [12.345, '12', '.34'],
    [7, '7', '.00'],
    ['-0.5', '-0', '.50'],
  ])('splits %s into yuan and fen', (price, yuan, fen) => {
    expect(numberPart(price, 2, 0)).toBe(yuan)
    expect(numberPart(price, 2, 1)).toBe(fen)
  })
})

describe('dates', () => {
  const march = new Date('2024-03-05T09:07:03+08:00')

  it.each([
    ['yyyy-MM-dd hh:mm:ss', '2024-03-05 09:07:03'],
    ['yy-MM', '24-03'],
    ['M/d', '3/5'],
    ['yyyy年MM月dd日 hh:mm', '2024年03月05日 09:07'],
    ['yyyy-MM-ddThh:mm:ss', '2024-03-05T09:07:03'],
  ])('formats a date as %s', (pattern, text) => expect(formatDate(march, pattern)).toBe(text))

  it.each(['2024-03-05 09:07:03', '2024-03-05 9:07:03.000', '2024/3/5 09:07:03', march.getTime()])(
    "reads %s in the mall's time zone, wherever the phone is",
    (value) => expect(readDate(value)).toEqual(march),
  )

  it.each(['2024-03-05T01:07:03.000Z', '2024-03-05T09:07:03.120+0800', '2024-03-05T09:07:03+08:00'])(
    'keeps the time zone of %s',
    (text) => expect(formatDate(text, 'hh:mm')).toBe('09:07'),
  )

  it("gives date pickers the mall's date, wherever the phone is", () => {
    const date = pickerDate('2024-03-05T18:00:00Z')
    expect([date.getFullYear(), date.getMonth() + 1, date.getDate()]).toEqual([2024, 3, 6])
  })

  it('reads a date without a time as midnight, and formats invalid dates as an empty text', () => {
    expect(formatDate('2024-03-05')).toBe('2024-03-05 00:00:00')
    expect(formatDate('soon')).toBe('')
    expect(formatDate(null)).toBe('')
  })
})

it.each([
  ['4.2.35', '4.2.9', true],
  ['4.2', '4.2.0', false],
  ['4.2.0', '4.2', true],
  ['4.2.35', '4.2.35', false],
  ['4.3.0', '', false],
  ['4.x.9', '4.1.0', false],
])('knows whether version %s is newer than %s', (a, b, newer) => expect(isVersionNewer(a, b)).toBe(newer))

it('cuts texts by their display width', () => {
  expect(displayWidth('ab中')).toBe(4)
  expect(truncateByWidth('中'.repeat(12), 20)).toBe(`${'中'.repeat(10)}…`)
  expect(truncateByWidth('中'.repeat(10), 20)).toBe('中'.repeat(10))
  expect(truncateByWidth('好🎁🎁', 3, '')).toBe('好')
  expect(truncate('早😊上好', 2)).toBe('早😊...')
})

it('reads codes sent as numbers or texts', () => {
  expect(paymentChannelNames['13']).toBe('Tavix付')
  expect(orderStateText(shopOrderStatus, 4)).toBe('已发货')
  expect(orderStateText(shopOrderStatus, '4', '1')).toBe('待自提')
  expect(orderStateText(pickupOrderStatus, 3) ?? '--').toBe('--')
})

it('removes duplicates and empty fields', () => {
  expect(uniqueBy([{ id: 1 }, { id: '1' }, {}, { id: 2 }, {}], ({ id }) => id)).toEqual([
    { id: 1 },
    {},
    { id: 2 },
    {},
  ])
  expect(compactParams({ a: 0, b: false, c: '', d: null, e: undefined, f: [1] })).toEqual({ a: 0, b: false })
})

describe('debounce', () => {
  beforeEach(() => void vi.useFakeTimers())

  it('delays each function separately, and calls it with the latest arguments', () => {
    const [search, count] = [vi.fn(), vi.fn()]
    const [later, sooner] = [debounce(search, 300), debounce(count, 100)]
    later('苹')
    sooner(1)
    later('苹果')
    vi.advanceTimersByTime(300)
    expect(search.mock.calls).toEqual([['苹果']])
    expect(count.mock.calls).toEqual([[1]])
  })

  it('cancels the call when the page closes', () => {
    const action = vi.fn()
    const page = effectScope()
    page.run(() => debounce(action)())
    page.stop()
    vi.runAllTimers()
    expect(action).not.toHaveBeenCalled()
  })
})
