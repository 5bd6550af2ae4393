/*
 * Plays 400 random moves of viewers, anchors and the bank against the whole backend and checks
 * that no money or fire power appears or vanishes. Requests go through the portal as in the app,
 * while payments, room endings and bank decisions are triggered directly in the world. Each move
 * also updates a tally that the test calculates by itself, in hundredths. Every 20 moves and at
 * the end, balances, lists, sums and bills must agree with this tally and with each other.
 */
import { expect, it } from 'vitest'
import { createBackend } from '..'
import type { FirePowerEntry, GiftExpense } from '../../src/common/api/firePower'
import { openPaths } from '../../src/common/api/openPaths'
import type { IncomeEntry, LiveWithdrawal, RoomGift } from '../../src/common/api/liveIncome'
import { numbersFrom } from '../records/catalogue/chance'
import { payPassword } from '../records/payPasswords'
import type { User } from '../records/users'
import { flipSwitch } from '../switches/page'
import { findBill } from '../switches/payments'
import { finish } from './changes'
import { gifts } from './giftList'
import { ownersOf } from './owners'
import { worthOf } from './records'
import { roomsOf } from './roomsOf'

type Rows<Row> = { records: Row[] }

/** Sends requests to the portal as its users. */
function openPortal() {
  const { world, fetch } = createBackend(import.meta.env)
  world.conditions.checksFields = false
  // Each user signs in at the first request and keeps that token for the whole run.
  const tokens = new Map<User, string>()
  async function ask<Data>(user: User, path: string, body: object = {}, key = '') {
    if (!tokens.has(user)) tokens.set(user, world.liveSignIns.issue(user))
    const accountId = world.liveAccounts.of(user).id
    const headers = {
      os: 'wx',
      env: 'prod',
      appId: import.meta.env.APP_PORTAL_APP_ID,
      authorization: `Bearer ${tokens.get(user)}`,
      'content-type': 'application/json',
      ...(key && { 'idempotency-key': key }),
    }
    // The fields of the caller come last and override the defaults. One set to undefined
    // disappears, since JSON.stringify omits it. The sums below read a single page, so the page
    // size has to hold all rows.
    const sent = {
      method: 'POST',
      headers,
      body: JSON.stringify({ pageSize: 500, userId: accountId, accountId, ...body }),
    }
    const reply = await fetch(new Request(`http://mall/servers/portal${path}`, sent))
    return (await reply.json()) as { code: number; data: Data }
  }
  return { world, ask }
}

/** Converts yuan or fire power to hundredths. */
const whole = (amount: number | string = 0) => Math.round(Number(amount) * 100)
/**
 * Converts each row before adding, so that rounding errors of fractions cannot build up: "0.1" and
 * "0.2" give 10 + 20 = 30.
 */
const sum = <Row>(rows: Row[], of: (row: Row) => number | string | undefined) =>
  rows.reduce((total, row) => total + whole(of(row)), 0)

it('counts every unit and every fen once, whatever viewers, anchors and the bank do', async () => {
  const { world, ask } = openPortal()
  const person = (id: string) => world.users.byId(id)!
  const viewers = ['1001', '1004', '1005'].map(person)
  const anchors = ['1002', '1006'].map(person)
  const { cards, passwords } = ownersOf(world)
  const rooms = roomsOf(world)
  // ownersOf provides a card and a password only for user 1002, and withdrawals without a card are
  // refused.
  cards.set(person('1006'), cards.get(person('1002'))!)
  passwords.set(person('1006'), payPassword)
  const chance = numbersFrom(11)
  const one = <Each>(all: Each[]) => all[chance(0, all.length - 1)]!

  /** The expected balance of each viewer and anchor, calculated by the test itself. */
  const tally = new Map([...viewers, ...anchors].map((user) => [user, 0]))
  // Amounts are hundredths: of fire power for viewers, of yuan for anchors.
  const count = (user: User, amount: number) => tally.set(user, tally.get(user)! + amount)
  // Asks the portal for the balance, so the comparison covers what the app would show.
  const left = async (user: User) =>
    anchors.includes(user)
      ? whole(
          (await ask<{ earningsBalance: string }>(user, '/portal/api/userAssets/sumEarningsBalance')).data
            .earningsBalance,
        )
      : whole(
          (await ask<{ walletBalance: number }>(user, '/portal/dreamer/pay/wallet/balance')).data
            .walletBalance,
        )
  // Starts from the existing balances, because the world already contains records before the first
  // move.
  for (const user of tally.keys()) count(user, await left(user))

  // Gives an anchor without a current room a new one that has already begun, so gifts and endings
  // always have a room to work on.
  const roomOf = (anchor: User) =>
    rooms.currentOf(world.liveAccounts.of(anchor)) ??
    rooms.create(world.liveAccounts.of(anchor), {}, { status: 1, beganAt: Date.now() })

  async function recharge(viewer: User) {
    const amount = chance(1, 60)
    const { id: userId, name: userName } = world.liveAccounts.of(viewer)
    // The last two fields remove the defaults that ask would add to the body.
    const input = {
      userId,
      userName,
      amount,
      rechargePortal: 2,
      payDevice: 1,
      payChannel: 3,
      accountId: undefined,
      pageSize: undefined,
    }
    const { data } = await ask<{ orderNo: string }>(viewer, '/portal/dreamer/pay/create/order', input)
    // Looks the bill up anew for each call, as it may no longer be found once it is settled.
    const bill = () => findBill(world, data.orderNo)?.settle
    // One in four payments is cancelled and leaves the tally unchanged.
    if (chance(0, 3) === 0) return void bill()?.('cancel')
    // The payment provider reports the payment twice.
    bill()?.('success')
    bill()?.('success')
    const { data: order } = await ask<{ payState: number }>(viewer, '/portal/dreamer/pay/order/info', data)
    expect(order.payState).toBe(1)
    // Counted once despite the two reports. An amount of 12 adds 12,000 hundredths, which is 120
    // fire power.
    count(viewer, amount * 1000)
  }

  async function give(viewer: User) {
    const gift = one(gifts.slice(0, 9))
    const room = roomOf(one(anchors))
    const key = crypto.randomUUID()
    const { id: userId, name: userName, avatar: userIco } = world.liveAccounts.of(viewer)
    const { id: ownerId, name: ownerName, avatar: ownerPhoto } = room.owner
    const input = {
      giftId: gift.id,
      giftName: gift.name,
      giftIco: gift.icon,
      giftAnimationIco: gift.animation,
      giftFirepower: gift.price,
      quantity: 1,
      ownerId,
      ownerName,
      ownerPhoto,
      roomNo: room.no,
      roomName: room.name,
      sourceType: 'app',
      userId,
      userName,
      userIco,
      accountId: undefined,
      pageSize: undefined,
    }
    // Sends the same gift twice under one key. The second request must get the same code and must
    // not be charged again.
    const first = await ask(viewer, openPaths.live.giveGift, input, key)
    const again = await ask(viewer, openPaths.live.giveGift, input, key)
    expect(again.code).toBe(first.code)
    // A refused gift costs nothing. Prices are already in hundredths of fire power.
    if (first.code === 200) count(viewer, -gift.price)
  }

  function end(anchor: User) {
    const room = roomOf(anchor)
    finish(world, room)
    // Anchors earn only when the room ends. Each gift is rounded down by itself: two gifts worth
    // 30 give 1 + 1 = 2 fen, whereas their total of 60 would give 3.
    for (const given of room.gifts) count(anchor, Math.floor(worthOf([given]) / 20))
  }

  async function withdraw(anchor: User) {
    // Ranges from -10 to 300 fen above the balance, so negative, zero and excessive amounts occur
    // too.
    const applyAmount = chance(-10, (await left(anchor)) + 300)
    const isRight = chance(0, 3) > 0
    const key = crypto.randomUUID()
    const { id: accountId, name: accountName } = world.liveAccounts.of(anchor)
    const input = {
      pageSize: undefined,
      userId: undefined,
      walletId: '',
      accountId,
      accountName,
      applyAmount,
      payPassword: isRight ? payPassword : '000000',
    }
    const { code } = await ask(anchor, '/portal/withdraw/application', input, key)
    // The request must succeed exactly when the password is right and the amount is positive and
    // covered by the balance.
    expect(code === 200).toBe(isRight && applyAmount > 0 && applyAmount <= tally.get(anchor)!)
    // Sets the password again after a wrong one, since the check above expects the next right
    // password to work whatever failed before.
    if (!isRight) passwords.set(anchor, payPassword)
    // Repeats the request as if its response had been lost. The same key returns the first response, even with a wrong
    // password.
    if (code === 200)
      expect(
        (await ask(anchor, '/portal/withdraw/application', { ...input, payPassword: '1' }, key)).code,
      ).toBe(200)
    // The amount leaves the balance with the application, not when the bank pays.
    if (code === 200) count(anchor, -applyAmount)
  }

  function decide() {
    // Collected before the switch is flipped, because a decided withdrawal has an end time and
    // would no longer match.
    const open = world.book.withdrawals.filter(({ wallet, endedAt }) => wallet === 'liveIncome' && !endedAt)
    const isPaid = chance(0, 1) === 1
    flipSwitch(world, isPaid ? '银行打款成功' : one(['驳回提取申请', '银行打款失败']))
    // Paid withdrawals were already deducted when they were requested.
    if (isPaid) return
    // A failure returns the money. Amounts of withdrawals are negative in the book, so -500 adds
    // 500 to the tally.
    for (const { owner, amount } of open)
      count(
        anchors.find((each) => `L${each.userId}` === owner)!,
        -amount,
      )
  }

  async function agreeOnFirePower(viewer: User) {
    const entries = async (type: number) =>
      (await ask<Rows<FirePowerEntry>>(viewer, '/portal/dreamer/pay/inAndOut/page', { type })).data.records
    // Type 1 lists everything, 3 the purchases and 2 the gifts.
    const [all, bought, given] = [await entries(1), await entries(3), await entries(2)]
    expect(all).toHaveLength(bought.length + given.length)
    expect(await left(viewer)).toBe(tally.get(viewer))
    // Purchases minus gifts must explain the whole balance, including what existed before the
    // first move.
    expect(sum(bought, (row) => row.rechargeFirePower) - sum(given, (row) => row.giftFirepower)).toBe(
      tally.get(viewer),
    )
    // The entry of each room must equal the sum of its single gifts. Quantities are multiplied by
    // 100 on both sides, which does not affect the comparison.
    for (const { roomNo, giftFirepower, giftNum } of given) {
      const path = '/portal/dreamer/pay/inAndOut/firePowerInfoList'
      const { records } = (await ask<Rows<GiftExpense>>(viewer, path, { roomNo })).data
      expect(sum(records, (row) => row.giftFirepower)).toBe(whole(giftFirepower))
      expect(sum(records, (row) => row.quantity)).toBe(whole(giftNum))
    }
  }

  async function agreeOnIncome(anchor: User) {
    const page = <Row>(path: string, body?: object) =>
      ask<Rows<Row>>(anchor, path, body).then(({ data }) => data.records)
    const entries = await page<IncomeEntry>('/portal/api/userAssets/getToUserIdEarningsBalance')
    const withdrawals = await page<LiveWithdrawal>('/portal/withdraw/app/record')
    const sums = await ask<Record<string, string>>(
      anchor,
      '/portal/api/userAssets/sumRewAndWitEarningsBalance',
    )
    const of = (type: number) =>
      sum(
        entries.filter((entry) => entry.type === type),
        (row) => row.amount,
      )
    // Type 0 is income, 1 a pending and 2 a paid withdrawal.
    const [earned, frozen, paid] = [of(0), of(1), of(2)]
    expect(await left(anchor)).toBe(tally.get(anchor))
    // Earnings of 1000 with 300 pending and 200 paid must leave 500. Failed withdrawals are not in
    // the list.
    expect(earned - frozen - paid).toBe(tally.get(anchor))
    // The index is one less than the status: 0 stands for pending, 1 for paid.
    for (const [status, amount] of [frozen, paid].entries())
      expect(
        sum(
          withdrawals.filter((row) => row.status === status + 1),
          (row) => row.applyAmount,
        ),
      ).toBe(amount)
    expect([sums.data.rewardEarningsBalance, sums.data.withdrawEarningsBalance].map(whole)).toEqual([
      earned,
      frozen + paid,
    ])
    // Each income entry belongs to one room, whose bill and list of gifts must both arrive at the
    // same amount.
    for (const { roomNo, amount } of entries.filter(({ type }) => type === 0)) {
      const bill = await ask<{ amount: string }>(
        anchor,
        '/portal/api/userAssets/getToRoomNoEarningsBalance',
        {
          roomNo,
        },
      )
      const given = await page<RoomGift>('/portal/api/userAssets/detailsOfASingleLiveBroadcast', { roomNo })
      expect([whole(bill.data.amount), sum(given, (row) => row.actualGiftReceived)]).toEqual([
        whole(amount),
        whole(amount),
      ])
    }
  }

  for (let move = 0; move < 400; move++) {
    // Of ten equally likely numbers, three recharge, three give, one ends a room, two withdraw and
    // one lets the bank decide.
    const what = chance(0, 9)
    if (what < 3) await recharge(one(viewers))
    else if (what < 6) await give(one(viewers))
    else if (what < 7) end(one(anchors))
    else if (what < 9) await withdraw(one(anchors))
    else decide()
    // Skips the comparison except at moves 0, 20, 40 and so on. The last of these is 380, so the
    // checks after the loop cover the remaining moves.
    if (move % 20) continue
    for (const viewer of viewers) await agreeOnFirePower(viewer)
    for (const anchor of anchors) await agreeOnIncome(anchor)
  }
  for (const viewer of viewers) await agreeOnFirePower(viewer)
  for (const anchor of anchors) await agreeOnIncome(anchor)
  // Guards against a run that passes only because hardly any withdrawal succeeded.
  expect(world.book.withdrawals.filter(({ wallet }) => wallet === 'liveIncome').length).toBeGreaterThan(30)
})
