/*
 * Checks the life of an after-sales case through its transitions, and how each step shows on the
 * shop's order or on single lines. Every test builds its own world, opens a case on a received
 * order and compares the numeric states of case and order. Deadlines are tested by handing
 * passTime a later moment instead of waiting.
 */
import { describe, expect, it } from 'vitest'
import { agree, giveUp, payBack, refuse, sendBack, takeToMall, type AfterSale } from './afterSales'
import { day } from '../dates'
import { passTime } from './passTime'
import { createWorld } from './world'

/** Prepares an after-sales application for a received order with two lines: for both lines, or for the first one. */
function setUp(count = 2) {
  const world = createWorld()
  // Needs a seeded order whose first shop has two lines and state 5; with count 1 the case then
  // covers only part of it.
  const order = world.orders.all.find(({ shops }) => shops[0]?.lines.length === 2 && shops[0].state === 5)!
  const [shop] = order.shops
  const lines = shop!.lines.slice(0, count)
  const application = { order, shop: shop!, lines, returns: true, reason: '其他', details: '', pictures: [] }
  return { world, shop: shop!, lines, apply: () => world.afterSales.apply(application) }
}
const goBack = (sale: AfterSale) => sendBack(sale, '顺丰速递', 'SF1')

describe('an after-sales case', () => {
  it.each([
    ['refunded after the goods were returned', [agree, goBack, agree, payBack], 12, 7],
    ['refused by the shop, then approved by the mall', [refuse, takeToMall, agree], 4, 11],
    ['refused by the shop and the mall', [refuse, takeToMall, refuse], 11, 12],
    ['given up', [refuse, giveUp], 10, 5],
  ] as const)('can be %s', (_, moves, state, ofOrder) => {
    // The case covers both lines, so the progress appears on the shop's order: 8 once applied for,
    // then the final state of the row.
    const { shop, apply } = setUp()
    const sale = apply()!
    expect(shop.state).toBe(8)
    for (const move of moves) expect(move(sale)).toBe(true)
    expect([sale.state, shop.state]).toEqual([state, ofOrder])
  })

  it.each([
    ['closed when the goods are not returned within five days', [agree], 5, 11, 12],
    ['left open until the mall decides', [refuse, takeToMall], 30, 3, 8],
  ] as const)('is %s', (_, moves, days, state, ofOrder) => {
    const { world, shop, apply } = setUp()
    const sale = apply()!
    for (const move of moves) expect(move(sale)).toBe(true)
    // One second before the deadline the case must still be open. The returned goods give the
    // buyer five days, while a case before the mall has no deadline and stays in state 3 even
    // after thirty.
    passTime(world, Date.now() + days * day - 1000)
    expect([sale.state, shop.state]).not.toEqual([11, 12])
    passTime(world, Date.now() + days * day)
    expect([sale.state, shop.state]).toEqual([state, ofOrder])
  })

  it('can cover some of the goods, and can be opened only once for them', () => {
    const { shop, lines, apply } = setUp(1)
    const [line] = lines
    const sale = apply()!
    // The line already carries a case number, so a second application is turned down.
    expect(apply()).toBeUndefined()
    expect([shop.state, line!.state]).toEqual([5, 8])
    giveUp(sale)
    expect([shop.state, line!.state]).toEqual([5, undefined])

    // Giving up removed the case number from the line, which makes a new application possible.
    const again = apply()!
    for (const move of [agree, goBack, agree, payBack]) move(again)
    expect([shop.state, line!.state]).toEqual([5, 7])
    expect(line!.caseNumber).toBe(again.number)
  })
})
