/*
 * Checks how the ledger follows orders, withdrawals and direct entries, using a fresh world for
 * each test. Most tests read a balance first, drive an order or a withdrawal through its steps,
 * and compare the new balance with the first, so they don't depend on the seeded amounts. Nothing
 * has to tell the book about an order: its entries are derived from the order's timestamps
 * whenever a balance is read. The steps must therefore run in their real order, since a sale
 * counts only once it is both paid and received.
 */
import { describe, expect, it } from 'vitest'
import { day } from '../dates'
import { balanceOf, decide, type Withdrawal } from './book'
import { dueOf, linesOf, pay, receive, refund, ship } from './order'
import type { NewOrder } from './orders'
import { passTime } from './passTime'
import { createWorld } from './world'

/**
 * Adds a wallet for the last test. This affects types only: at run time a wallet is a plain string
 * in each entry, so the book needs no registration.
 */
declare module './book' {
  interface Wallets {
    savings: 'deposit' | 'fee'
  }
  interface About {
    month?: string
  }
}

function setUp(shopId: string) {
  const world = createWorld()
  const address = { consigneeName: '', consigneePhone: '', province: '', city: '', county: '', detailed: '' }
  // Places an order for one line with the goods' first specification. The input is spread last, so
  // a test can replace the buyer, the channel and other defaults. A refusal comes back as a text
  // and is thrown here, so that it can't be mistaken for an order.
  function order(name: string, input: Partial<NewOrder> & { count?: number } = {}) {
    const goods = world.goods.named(name)!
    const [sku] = goods.skus
    const { count = 1 } = input
    const line = { goods, sku: sku!, count, price: sku!.price, from: sku! }
    const buyer = world.users.byId('1001')!
    const placed = world.orders.place({ buyer, kind: 0, channel: 1, address, lines: [line], ...input })
    if (typeof placed === 'string') throw new Error(placed)
    return { placed, shop: placed.shops[0]! }
  }
  // Collects the entries anew on each call, so it sees changes made to an order since the last
  // one.
  const has = (wallet: 'sales' | 'lunvar' | 'funds', at?: number) =>
    balanceOf(world.book.of(shopId, wallet), at)
  return { world, order, has }
}

describe('the money of a shop', () => {
  it('is credited when the buyer receives the goods, and debited by a refund', () => {
    const { world, order, has } = setUp('501')
    const before = has('sales')
    const { placed, shop } = order('丹东99红颜草莓')
    pay(placed)
    ship(shop, [])
    // Payment and shipping alone leave the balance as it was, because the order has no receivedAt
    // yet.
    expect(has('sales')).toEqual(before)
    receive(shop)
    expect(has('sales')).toEqual({
      ...before,
      available: before.available + 5_900,
      total: before.total + 5_900,
    })
    expect(world.book.of('501', 'sales')[0]).toMatchObject({ kind: 'sale', shopOrder: shop })
    // The sale stays in the ledger, and a refund entry with the opposite amount cancels it.
    refund(placed, shop)
    expect(has('sales')).toEqual(before)
  })

  it('includes the freight that a store has paid', () => {
    const { order, has } = setUp('516')
    const before = has('sales').total
    const { placed, shop } = order('青汁粉', { isPurchase: true, freight: 1_200 })
    pay(placed)
    ship(shop, [])
    receive(shop)
    expect(has('sales').total).toBe(before + dueOf(placed))
    refund(placed, shop)
    // The refund entry covers only what was paid for the lines, so the freight of 1,200 stays with
    // the sender.
    expect(has('sales').total).toBe(before + 1_200)
  })

  it('is held for seven working days when vouchers have paid', () => {
    const { order, has } = setUp('502')
    const before = has('lunvar')
    const { placed, shop } = order('提货券专享 坚果', { vouchers: { lunvar: 15_800, promotion: 0 } })
    pay(placed)
    ship(shop, [])
    receive(shop)
    // The shop gets 90% of the vouchers' value: 15,800 * 0.9 = 14,220.
    const earned = 14_220
    expect(has('lunvar')).toMatchObject({ available: before.available, held: before.held + earned })
    // Fifteen calendar days leave room for seven working days and the weekends between them. By
    // then the earlier held amounts are free as well.
    expect(has('lunvar', Date.now() + 15 * day)).toMatchObject({ held: 0, total: before.total + earned })
  })

  it('is frozen during a withdrawal, returns after a refusal, and leaves only once', () => {
    const { world, has } = setUp('501')
    const { book } = world
    const before = has('sales')
    const input = { owner: '501', wallet: 'sales', amount: before.available } as const
    expect(book.withdraw({ ...input, amount: before.available + 1 })).toBe('可提取余额不足')
    // Zero is refused as an invalid amount rather than as too much, because the entry's amount has
    // to be below zero.
    expect(book.withdraw({ ...input, amount: 0 })).toBe('提取金额有误')

    const first = book.withdraw(input) as Withdrawal
    expect(book.withdraw(input)).toBe('可提取余额不足')
    // With nothing available and nothing held, the whole total is frozen, including the money of
    // withdrawals that were open before.
    expect(has('sales')).toMatchObject({ available: 0, frozen: before.total, total: before.total })
    // A refusal sets endedAt without the state "paid", so the withdrawal no longer counts and its
    // money is available again.
    decide(first, 102, '账户有误')
    expect(has('sales')).toEqual(before)

    const second = book.withdraw(input) as Withdrawal
    passTime(world, Date.now() + 5 * day)
    expect(second.state).toBe(1)
    // A withdrawal that has ended can't change its state, so money that has been paid out can't
    // come back through a late failure.
    expect(decide(second, 2)).toBe(false)
    // Read at a time after the one given to passTime, because a withdrawal's money stays frozen
    // until its endedAt.
    expect(has('sales', Date.now() + 6 * day)).toMatchObject({ available: 0, frozen: 0 })
  })
})

it('pays a supplier from funds tied to it first, and refunds them to where they came from', () => {
  const { world, order } = setUp('502')
  const funds = () => world.book.fundsFor('502', '516')
  const before = funds()
  const tied = { owner: '502', wallet: 'funds', kind: 'remittance', supplierId: '516' } as const
  // Brings the funds tied to this supplier to exactly 100, whatever was there before.
  world.book.write({ ...tied, amount: 100 - before.supplier })
  // The buyer has to be the owner of store 502, since purchases are matched to a store by its
  // ownerId.
  const buyer = world.users.byId('1003')!
  const { placed, shop } = order('青汁粉', {
    buyer,
    isPurchase: true,
    channel: 104,
    // No call of pay follows: the order must be paid while it is placed, as only orders with a
    // paidAt count as purchases.
    payAtOnce: () => undefined,
  })
  const price = world.goods.named('青汁粉')!.skus[0]!.price
  // The tied 100 are used up first, and general funds pay the remaining price - 100.
  expect(funds()).toEqual({ platform: before.platform - price + 100, supplier: 0 })

  // Ids of the entries derived from this order. They are numbered within the order, so an
  // unrelated entry written later must not shift them.
  const numbers = () => world.book.of('502', 'funds').flatMap(({ order, id }) => (order === placed ? id : []))
  const numbersBefore = numbers()
  world.book.write({ owner: '502', wallet: 'funds', kind: 'remittance', amount: 1, supplierId: '525' })
  expect(numbers()).toEqual(numbersBefore)
  refund(placed, shop, linesOf(placed))
  // The refund fills the general funds first, with price - 100, and the last 100 return to the
  // tied ones. The entry for supplier 525 shows up in neither number.
  expect(funds()).toEqual({ platform: before.platform, supplier: 100 })
})

it('keeps the money of users too: they can pay with it and withdraw it', () => {
  const { book } = createWorld()
  const own = { owner: '1001', wallet: 'savings' } as const
  const balance = (owner = '1001') => balanceOf(book.of(owner, 'savings'))
  book.write({ ...own, kind: 'deposit', amount: 500 })
  book.write({ ...own, kind: 'deposit', amount: 300, freeAt: Date.now() + day })
  const fee = { ...own, kind: 'fee', amount: 200, month: '2026-05' } as const
  // Only 500 can be spent although the total is 800, since the second deposit is held until
  // tomorrow.
  expect(book.spend({ ...fee, amount: 501 })).toBe('余额不足')
  // The amount is negated for the entry, so a negative input would become income if it were
  // accepted.
  expect(book.spend({ ...fee, amount: -1 })).toBe('金额有误')
  expect(book.spend(fee)).toMatchObject({ amount: -200, month: '2026-05' })
  expect(book.withdraw({ ...own, amount: 100 })).toMatchObject({ state: -1 })
  // The total is 500 + 300 - 200 = 600. The open withdrawal freezes 100 of it and 300 are held,
  // which leaves 200.
  expect(balance()).toEqual({ available: 200, held: 300, frozen: 100, total: 600 })
  expect(balance('1002')).toEqual({ available: 0, held: 0, frozen: 0, total: 0 })
})
