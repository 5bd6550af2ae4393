/*
 * Plays random orders, gifts and sales of coupons through the meal server's requests and checks
 * that the views of coupons and money still add up. Each step waits for the one before, and every
 * fifteenth step compares the views of all three users. Bills paid through an outside channel are
 * settled directly in the world, since no real payment takes place. Refused moves are allowed; a
 * final count makes sure that enough orders were paid.
 */
import { expect, it } from 'vitest'
import { createBackend } from '..'
import { numbersFrom } from '../records/catalogue/chance'
import type { User } from '../records/users'
import { flipSwitch } from '../switches/page'
import { findBill } from '../switches/payments'
import { mealsOf } from './mealsOf'
import { channels, pointsFor } from './records'
import { restaurants } from './restaurants'

/**
 * Fields of several kinds of record in one type; a given view fills only some of them.
 */
interface Row {
  shopId: string
  buyOrderNo: string
  mealTicketNum: number
  mealTicketAmount: number
  mealTicketValue: number
  paymentAmount: number
  depositAmount: number
  amount: number
  points: number
  type: string
}
type Page = { records: Row[] }

/** Sends requests to the restaurants' server as its users. */
function openServer() {
  const { world, fetch } = createBackend(import.meta.env)
  world.conditions.checksFields = false
  const tokens = new Map<User, string>()
  async function ask<Data>(
    user: User,
    service: string,
    body: object = {},
    paging: object = { pageSize: 500 },
  ) {
    // A user signs in once, and later requests reuse the token.
    if (!tokens.has(user)) tokens.set(user, world.mealSignIns.issue(user))
    const headers = { service, token: tokens.get(user)!, 'content-type': 'application/json' }
    // The body is spread last, so its fields win over those of the paging.
    const sent = { method: 'POST', headers, body: JSON.stringify({ ...paging, ...body }) }
    const reply = await fetch(new Request('http://mall/servers/meal/api/app', sent))
    return (await reply.json()) as { success: boolean; message: string; data: Data }
  }
  return { world, ask }
}

/**
 * Adds up in whole hundredths, rounding each row first, so that fractions such as 0.1 + 0.2 can't
 * make equal totals differ.
 */
const sum = (rows: Row[], of: (row: Row) => number) =>
  rows.reduce((total, row) => total + Math.round(of(row) * 100), 0)

it('shows consistent coupons and money in every view, whatever users do', async () => {
  const { world, ask } = openServer()
  const people = ['1001', '1004', '1005'].map((id) => world.users.byId(id)!)
  // All choices come from one generator started with a fixed number. Adding or removing a call of
  // chance changes what later steps draw.
  const chance = numbersFrom(7)
  // These five all sell coupons (96, 108, 32, 168 and 26 yuan per person), so the divisions by
  // couponPrice below never meet a zero.
  const places = restaurants.slice(0, 5)

  // Compares the summary of an account with the sums of its detail lists. The requests can run
  // together because no move is under way.
  async function agree(user: User) {
    const [held, sums, balances, income, deposits, spent, points, used] = await Promise.all([
      ask<Page>(user, '/pageHoldMealTicket/1'),
      ask<Record<string, number>>(user, '/uAccountAmount/1'),
      ask<Page>(user, '/pageCanWithdrawAmount/1'),
      ask<Page>(user, '/pagePaymentDetail/1'),
      ask<Page>(user, '/pageDepositAmountDetail/1', { type: 'RECHARGE' }),
      ask<Page>(user, '/pageDepositAmountDetail/1', { type: 'PAYMENT' }),
      ask<Page>(user, '/pageMealCouponDetail/1', { type: 1 }),
      ask<Page>(user, '/pageMealCouponDetail/1', { type: 0 }),
    ])
    // For each restaurant, the total held must equal the sum of its batches and the number shown
    // on the voucher.
    for (const { shopId, mealTicketNum, mealTicketAmount } of held.data.records) {
      const batches = await ask<Page>(user, '/detailHoldMealTicketList/1', { shopId })
      const voucher = await ask<{ mealCouponNum: number }>(user, '/queryUserVoucher/1', { shopId })
      const rows = batches.data.records
      expect(voucher.data.mealCouponNum).toBe(mealTicketNum)
      expect(sum(rows, (row) => row.mealTicketNum)).toBe(Math.round(mealTicketNum * 100))
      expect(sum(rows, (row) => row.mealTicketValue)).toBe(Math.round(mealTicketAmount * 100))
      expect(rows.every((row) => row.mealTicketNum > 0)).toBe(true)
    }
    const { accountAllAmount, paymentAllAmount, depositAllAmount, paymentAllPoints } = sums.data
    const fen = (yuan = 0) => Math.round(yuan * 100)
    const earned = sum(income.data.records, (row) => row.amount)
    // Each entry is matched with the one at the same position below. Income and stored money are
    // checked twice, by balances per restaurant and by their entries; expenses must therefore be
    // negative for the sums to agree.
    expect([
      sum(balances.data.records, (row) => row.paymentAmount),
      earned,
      sum(balances.data.records, (row) => row.depositAmount),
      sum(deposits.data.records, (row) => row.amount) + sum(spent.data.records, (row) => row.amount),
      sum(points.data.records, (row) => row.points) + sum(used.data.records, (row) => row.points),
      fen(paymentAllAmount) + fen(depositAllAmount),
    ]).toEqual([
      fen(paymentAllAmount),
      fen(paymentAllAmount),
      fen(depositAllAmount),
      fen(depositAllAmount),
      fen(paymentAllPoints),
      fen(accountAllAmount),
    ])
    for (const amount of Object.values(sums.data)) expect(amount).toBeGreaterThanOrEqual(0)
  }

  async function move(user: User) {
    const { id: shopId, couponPrice } = places[chance(0, 4)]!
    const kind = (['TO_BUY_ORDER', 'RECHARGE_ORDER', 'BUY_COUPON_ORDER'] as const)[chance(0, 2)]!
    // Whole tens from 10 to 400 yuan; only bills get odd cents, which exercises the rounding.
    const yuan = chance(1, 40) * 10 + (kind === 'TO_BUY_ORDER' ? chance(0, 99) / 100 : 0)
    // 0 to 5 place an order, 6 and 7 give coupons to a user, 8 and 9 offer them to everyone.
    const choice = chance(0, 9)
    if (choice < 6) {
      const isBill = kind === 'TO_BUY_ORDER'
      const payChannel = ([1, 1, isBill ? 2 : 4, 5, 8] as const)[chance(0, 4)]!
      const [byPoints, byCoupons] = [payChannel === 5, payChannel === 8]
      // A bill of 47 yuan with coupons worth 10 yuan needs Math.ceil(4.7), which is 5 coupons.
      const units = {
        bonusPoints: byPoints ? pointsFor(yuan * 100) : undefined,
        consumeCouponNum: byCoupons ? Math.ceil(yuan / (couponPrice / 100)) : undefined,
        couponMealInflatedValue: byCoupons ? couponPrice / 100 : undefined,
      }
      const order = {
        shopId,
        shopName: '',
        userAvatar: '',
        buyOrderState: kind,
        orderAmount: yuan,
        amount: isBill && (byPoints || byCoupons) ? 0 : yuan,
        ...(isBill && { payChannel: channels[payChannel].key, ...units }),
      }
      const { data: orderNo } = await ask<string>(user, '/createBuyOrder/1', order, {})
      // Channels above 2 are charged within the server. WeChat and Alipay instead create a bill,
      // which is then settled as paid.
      if (payChannel > 2)
        return ask(user, '/unifiedOrder/1', { orderNo, payChannel, platformCfgId: '1', ...units }, {})
      const orderType = { TO_BUY_ORDER: '1', RECHARGE_ORDER: '2', BUY_COUPON_ORDER: '3' }[kind]
      const payment = { typeOrderNo: orderNo, payChannel, orderType, amount: yuan }
      const { data } = await ask<{ orderNo: string }>(user, '/cretePayOrder/1', payment, {})
      return findBill(world, data.orderNo)?.settle('success')
    }
    const batches = await ask<Page>(user, '/detailHoldMealTicketList/1', { shopId })
    // Undefined when the user holds no coupons here; the request is sent all the same.
    const buyOrderNo = batches.data.records[0]?.buyOrderNo
    const units = chance(1, 6)
    const price = couponPrice / 100
    const offer = {
      couponShareId: '1',
      couponId: '1',
      buyOrderNo,
      couponNum: String(units),
      couponTotal: price * units,
      shopName: '',
      price,
      shopId,
    }
    // The draw may pick the user as their own friend.
    const friend = `66${people[chance(0, 2)]!.userId}`
    const receiver = { couponShareUserId: friend, couponShareUserName: '' }
    if (choice < 8) return ask(user, '/couponShare/1', { ...offer, ...receiver }, {})
    // Only choice 8 ends the waiting period first, so choice 9 tries to publish with the period as
    // it stands.
    if (choice === 8) flipSwitch(world, '餐券发布锁定期结束')
    await ask(user, '/couponPublish/1', offer, {})
    return flipSwitch(world, chance(0, 2) ? '有人买下发布的餐券' : '发布的餐券无人购买，退回')
  }

  const paid = () => mealsOf(world).orders.filter(({ paidAt }) => paidAt).length
  // Counted before the first move, so that orders already paid don't help to reach the minimum.
  const before = paid()
  for (let step = 0; step < 150; step++) {
    await move(people[step % 3]!)
    if (step % 15 === 14) for (const user of people) await agree(user)
  }
  // If nearly every move were refused, the views would agree trivially; this keeps the test
  // meaningful.
  expect(paid() - before).toBeGreaterThan(40)
})
