/*
 * Sells fire power and shows where it went. An order starts as a waiting `Recharge`, gets payment
 * data for its channel, and is settled by a bill, an App Store receipt or the staff's switch. All
 * three go through the same `settle`, which writes to the book once per order. The balance and the
 * expense pages read that book and not the recharges. Money is kept in fen and fire power in
 * hundredths, while prices and amounts exchanged with the app are in whole units.
 */
import type {
  FirePowerEntry,
  FirePowerPackage,
  GiftExpense,
  LivePayChannel,
  LivePayment,
  RechargeOrder,
  SignRequest,
} from '../../src/common/api/firePower'
import { timeText } from '../dates'
import { accepts, count, id, oneOf, text } from '../accepts'
import { yuan } from '../money'
import type { Entry } from '../records/book'
import type { LiveAccount } from '../records/liveAccounts'
import { recordsOf } from '../records/recordsOf'
import {
  type Call,
  form,
  liveAccountOf,
  liveSignedIn,
  ownAccount,
  ok,
  once,
  portal,
  recordsPage,
  refuse,
} from '../servers'
import { addSwitches } from '../switches/page'
import { addBills, alipayOrder, cashierOf, unionPayOrder, weChatBill } from '../switches/payments'
import { roomsOf } from './roomsOf'
import { firePowerOf } from './firePowerOf'
import { firePowerPerYuan } from './wallet'

/**
 * Adds a field to the book's own entry type, so a recharge entry can carry its place of purchase
 * and the expense page can return it.
 */
declare module '../records/book' {
  interface About {
    /** Where the fire power was bought: 1 in a live room, 2 in the wallet. */
    rechargePortal?: 1 | 2
  }
}

/** An order of fire power. The book gets an entry once it is paid. */
interface Recharge {
  number: string
  /**
   * Compared by identity when a user asks about an order, so this must be the account object
   * itself and not a copy.
   */
  owner: LiveAccount
  /** In fen. */
  amount: number
  /** In hundredths. */
  firePower: number
  where: 1 | 2
  channel: LivePayChannel
  /** 0 failed, 1 paid, 2 waiting, 3 paid offline to the mall's staff. */
  state: 0 | 1 | 2 | 3
}

/**
 * Recharges live in this closure, one list per world. `create` and `settle` don't use `this`, so
 * callers can take them out of the object.
 */
const rechargesOf = recordsOf(({ book }) => {
  const all: Recharge[] = []
  // Counts all orders of this world, which keeps numbers apart when two are created within the
  // same millisecond.
  let last = 0

  function settle(recharge: Recharge, state: 1 | 3 = 1) {
    // A paid order is refused, so a repeated notice cannot credit it twice. A failed one can still
    // be settled, for instance when a later attempt to pay succeeds.
    if (recharge.state === 1 || recharge.state === 3) return false
    recharge.state = state
    const { owner, firePower: amount, where: rechargePortal } = recharge
    // The amount is positive here and in hundredths. Gifts are booked with the opposite sign,
    // which is why `spent` negates its sum.
    book.write({ owner: owner.id, wallet: 'firePower', kind: 'recharge', amount, rechargePortal })
    return true
  }
  function create(details: Omit<Recharge, 'number' | 'state'>) {
    const recharge: Recharge = { ...details, number: `FP${Date.now()}${++last}`, state: 2 }
    all.push(recharge)
    return recharge
  }

  return { all, create, settle, byNumber: (number: unknown) => all.find((each) => each.number === number) }
})

/**
 * In yuan. The same numbers make up the App Store's product names, so a changed price also changes
 * the product expected in a receipt.
 */
const prices = [6, 12, 30, 68, 128, 328, 648]
/** The product that the App Store sells at this price. */
const productOf = (price: number) => `firepower${price}`

portal.post('/portal/api/firepower/listAllByMultiLevelCache', liveSignedIn, (c) =>
  ok(
    c,
    prices.map((price): FirePowerPackage => ({
      price,
      firepowerIos: price * firePowerPerYuan.ios,
      firepowerAndroid: price * firePowerPerYuan.android,
      applePayId: productOf(price),
    })),
  ),
)
portal.post('/portal/api/firepowerCfg/getFirepowerCfgByMultiLevelCache', liveSignedIn, (c) =>
  ok(c, { firepowerAndroid: firePowerPerYuan.android }),
)
portal.post('/portal/dreamer/pay/wallet/balance', liveSignedIn, ownAccount('userId'), (c) =>
  ok(c, { walletBalance: firePowerOf(c.var.world, liveAccountOf(c)) / 100 }),
)

const channels: { code: LivePayChannel; desc: string }[] = [
  { code: 1, desc: '微信支付' },
  { code: 3, desc: '支付宝' },
  { code: 4, desc: '云闪付' },
  { code: 7, desc: '银联在线支付' },
]
portal.post('/portal/dreamer/pay/channel/list', liveSignedIn, (c) => ok(c, channels))

const rechargeFields = accepts<RechargeOrder & { userId: string; userName: string }>({
  payChannel: oneOf(1, 2, 3, 4, 5, 6, 7),
  rechargePortal: oneOf(1, 2),
  userId: id,
  userName: text,
  amount: count,
  payDevice: oneOf(1, 2),
})

portal.post(
  '/portal/dreamer/pay/create/order',
  liveSignedIn,
  ownAccount('userId'),
  rechargeFields,
  once,
  (c) => {
    const { amount, rechargePortal, payDevice, payChannel } = form<RechargeOrder>(c)
    const recharges = rechargesOf(c.var.world)
    const owner = liveAccountOf(c)
    const paid = Number(amount)
    // The limit is in yuan and applies before the conversion to fen; exactly 10,000 is still
    // accepted.
    if (paid > 10_000) return refuse(c, '充值金额有误')
    // The two platforms have their own rates. The rate is applied now and its result stored, so
    // settling needs no knowledge of the device.
    const rate = payDevice === 2 ? firePowerPerYuan.ios : firePowerPerYuan.android
    const where = rechargePortal === 2 ? 2 : 1
    const channel = Number(payChannel) as LivePayChannel
    // An amount of 30 yuan is stored as 3,000 fen, and as 30 times the rate times 100 in
    // hundredths of fire power.
    const recharge = recharges.create({
      owner,
      amount: paid * 100,
      firePower: paid * rate * 100,
      where,
      channel,
    })
    return ok(c, { orderNo: recharge.number })
  },
)

/** Handles a request about one of the user's own recharges. */
const withRecharge = (answer: (c: Call, recharge: Recharge) => Response) => (c: Call) => {
  const recharge = rechargesOf(c.var.world).byNumber(form(c).orderNo)
  // An unknown number and another user's order get the same answer, so the reply doesn't tell
  // whether the order exists.
  return recharge?.owner === liveAccountOf(c) ? answer(c, recharge) : refuse(c, '充值订单不存在')
}

/**
 * Channels without an entry can be named when an order is created, but signing then refuses them.
 * The other entries wrap the order's number in the form that each channel's client expects.
 */
const paymentData: Partial<Record<LivePayChannel, (c: Call, number: string) => LivePayment>> = {
  1: (_, number) => weChatBill(number),
  3: (_, number) => ({ prepayid: alipayOrder(number) }),
  4: (c, number) => ({ prepayid: JSON.stringify({ payData: cashierOf(c, number) }) }),
  7: (_, number) => ({ prepayid: JSON.stringify({ payData: unionPayOrder(number) }) }),
}

portal.post(
  '/portal/dreamer/pay/unified/sign',
  liveSignedIn,
  accepts<SignRequest>({ orderNo: id, payChannel: oneOf(1, 2, 3, 4, 6, 7), appIdType: oneOf(true) }),
  withRecharge((c, { number, state, channel }) => {
    const sign = paymentData[channel]
    // The channel was fixed when the order was created, so signing with another one is refused
    // even if that one is supported.
    if (!sign || Number(form(c).payChannel) !== channel) return refuse(c, '暂不支持该支付方式')
    if (state === 0) return refuse(c, '订单已失效，请重新充值')
    return state === 1 ? refuse(c, '订单已支付，请勿重复支付') : ok(c, sign(c, number))
  }),
)
portal.post(
  '/portal/dreamer/pay/order/info',
  liveSignedIn,
  withRecharge((c, { state }) => ok(c, { payState: state })),
)
portal.post(
  '/portal/api/apple/pay/notify',
  liveSignedIn,
  withRecharge((c, recharge) => {
    // The part of the receipt before its first dot must name the product of this order's price: an
    // order of 3,000 fen needs `firepower30`. A missing receipt gives `undefined` and is refused.
    const [product] = form(c).receipt?.split('.') ?? []
    if (product !== productOf(recharge.amount / 100)) return refuse(c, '凭证有误')
    // The result is ignored on purpose of repetition: a receipt delivered again is answered with
    // success, but adds no second entry.
    rechargesOf(c.var.world).settle(recharge)
    return ok(c)
  }),
)

/** Returns the fire power spent, in whole units. */
const spent = (entries: Entry[]) => -entries.reduce((sum, { amount }) => sum + amount, 0) / 100
/**
 * Entries without a gift count as zero.
 */
const countOf = (entries: Entry[]) => entries.reduce((sum, { given }) => sum + (given?.quantity ?? 0), 0)
function entriesOf(c: Call) {
  // Creating the rooms writes their earlier gifts to the book, so this must come before the book
  // is read.
  roomsOf(c.var.world)
  return c.var.world.book.of(liveAccountOf(c).id, 'firePower')
}

/** Combines all gifts in a room into one entry, with the time of the last gift. */
function givenIn(c: Call, entries: Entry[]): FirePowerEntry {
  // Needs at least one entry. The first supplies the time, so entries must come newest first for
  // it to be the last gift's.
  const [{ at, roomNo, given }] = entries as [Entry]
  // Looks among deleted rooms too, so old expenses keep their host's name.
  const owner = roomsOf(c.var.world).byNoWithDeleted(roomNo)?.owner
  return {
    sendGiftTime: timeText(at),
    giftName: given?.gift.name,
    giftNum: countOf(entries),
    giftFirepower: spent(entries),
    ownerName: owner?.name,
    ownerIcon: owner?.avatar,
    roomNo,
  }
}

portal.post('/portal/dreamer/pay/inAndOut/page', liveSignedIn, ownAccount('accountId', 'userId'), (c) => {
  const { selectTime = '', type, pageNo, pageSize } = form(c)
  const entries = entriesOf(c)
  // Searches all entries and not just those of the chosen month, so a room's row holds the total
  // of all its gifts.
  const givenTogether = (entry: Entry) =>
    entries.filter(({ kind, roomNo }) => kind === 'gift' && roomNo === entry.roomNo)
  // Only the first gift entry of a room becomes a row, so a room with three gifts appears once, in
  // the month of that entry. An empty `selectTime` matches every month. Type 1 keeps everything, 2
  // the gifts, and any other value the recharges.
  const rows = entries
    .filter((entry) => timeText(entry.at).startsWith(selectTime.slice(0, 7)))
    .filter(({ kind }) => Number(type) === 1 || (kind === 'gift') === (Number(type) === 2))
    .filter((entry) => entry.kind !== 'gift' || givenTogether(entry)[0] === entry)
    .map((entry): FirePowerEntry => {
      if (entry.kind === 'gift') return givenIn(c, givenTogether(entry))
      const { at, amount, rechargePortal } = entry
      return { payTime: timeText(at), rechargeFirePower: amount / 100, rechargePortal }
    })
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

portal.post(
  '/portal/dreamer/pay/inAndOut/firePowerInfoList',
  liveSignedIn,
  ownAccount('accountId', 'userId'),
  (c) => {
    const { roomNo, pageNo, pageSize } = form(c)
    // Lists each gift of one room in a row of its own, as the detail behind the combined row.
    const rows = entriesOf(c)
      .filter((entry) => entry.kind === 'gift' && entry.roomNo === roomNo)
      .map((entry): GiftExpense => ({
        giftName: entry.given?.gift.name ?? '',
        quantity: countOf([entry]),
        giftFirepower: spent([entry]),
        createdTime: timeText(entry.at),
        ownerName: roomsOf(c.var.world).byNoWithDeleted(roomNo)?.owner.name ?? '',
      }))
    return ok(c, recordsPage(rows, pageNo, pageSize))
  },
)

addBills((world, order) => {
  const { all, settle } = rechargesOf(world)
  // Looks for the number inside the given text, because some channels pass it on wrapped in more.
  const recharge = all.find(({ number }) => order.includes(number))
  return (
    recharge && {
      title: `直播火力值充值 ${recharge.number}`,
      amount: yuan(recharge.amount),
      settle(result) {
        if (result === 'success') return settle(recharge) ? undefined : '订单已支付'
        // A failure counts only while the order is waiting, so one that arrives late cannot undo a
        // payment.
        if (result === 'failed' && recharge.state === 2) recharge.state = 0
        return undefined
      },
    }
  )
})

/** The App Store takes the money without an order. The app delivers its receipt. */
addBills((_, product) => {
  // Settling does nothing here, since the fire power is credited when the app delivers the receipt
  // for its order.
  const price = prices.find((each) => productOf(each) === product)
  return price ? { title: '火力值', amount: yuan(price * 100), settle() {} } : undefined
})

addSwitches('直播间', [
  {
    label: '火力值充值线下已付款',
    run(world) {
      const { all, settle } = rechargesOf(world)
      // The filter does the work as well as the counting: `settle` runs for waiting orders only,
      // and those it books make up the number shown.
      return `已入账${all.filter((recharge) => recharge.state === 2 && settle(recharge, 3)).length}笔`
    },
  },
])
