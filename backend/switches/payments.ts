import { createHash } from 'node:crypto'
import { minute } from '../dates'
import { recordsOf } from '../records/recordsOf'
import type { World } from '../records/world'
import type { Call } from '../servers'
import { addSwitches, switches } from './page'

export interface Bill {
  title: string
  /** In yuan. */
  amount: string
  /**
   * Called with the payment's result, and with the time of the payment when the notification is late. Returns a reason
   * when the order cannot take the money: it is already paid or cancelled.
   */
  settle: (result: 'success' | 'cancel' | 'failed', at?: number) => string | void
}

/** Finds a bill by what the app passes to the payment service: a prepay id, an order text or a number. */
type FindBill = (world: World, order: string) => Bill | undefined

const finders: FindBill[] = []

/**
 * The payment services' side of the stand-in. Each area that takes money registers its bills; simulated payments of the
 * app report their result here.
 */
export const addBills = (find: FindBill) => void finders.push(find)

export function findBill(world: World, order: string) {
  for (const find of finders) {
    const bill = find(world, order)
    if (bill) return bill
  }
  return undefined
}

/** Notifications of successful payments that the mall has not received yet. */
const notificationsOf = recordsOf(
  () => ({ all: [] as { due: number; arrive: () => unknown }[] }),
  (notifications, now) => {
    const arriving = notifications.all.filter(({ due }) => due <= now)
    notifications.all = notifications.all.filter(({ due }) => due > now)
    for (const { arrive } of arriving) arrive()
  },
)

/**
 * Tells the mall the result of a payment, and returns why its order cannot take the money. Real payment services notify
 * the mall later than the phone, and have taken the money by then (`conditions.paymentDelay`).
 */
export function notify(world: World, bill: Bill, result: Parameters<Bill['settle']>[0]) {
  const [at, delay] = [Date.now(), world.conditions.paymentDelay]
  if (result !== 'success' || !delay) return bill.settle(result)
  notificationsOf(world).all.push({ due: at + delay, arrive: () => bill.settle(result, at) })
}

addSwitches('支付', [
  {
    label: '支付成功 10 分钟后才通知商城',
    run: (world) => void (world.conditions.paymentDelay = 10 * minute),
  },
  {
    label: '支付成功立即通知商城',
    run(world) {
      world.conditions.paymentDelay = 0
      for (const notification of notificationsOf(world).all) notification.due = 0
    },
  },
])

const signature = (...values: unknown[]) => createHash('md5').update(values.join('&')).digest('hex')
type WeChatOrder = Record<
  'appid' | 'partnerid' | 'prepayid' | 'package' | 'noncestr' | 'timestamp',
  string | number
>
const weChatSignature = ({ appid, partnerid, prepayid, package: kind, noncestr, timestamp }: WeChatOrder) =>
  signature(appid, partnerid, prepayid, kind, noncestr, timestamp)

/** What each payment service receives. All of them contain the number of the bill. */
export function weChatOrder(number: string) {
  const order = {
    appid: 'wx0000000000000000',
    partnerid: '1900000001',
    prepayid: `wx${number}`,
    package: 'Sign=WXPay',
    noncestr: number.slice(-6),
    timestamp: Math.floor(Date.now() / 1000),
  }
  return { ...order, sign: weChatSignature(order) }
}
/** The same order as most servers send it: with other names, and without its constant field. */
export function weChatBill(number: string) {
  const { appid, partnerid, prepayid, noncestr, timestamp, sign } = weChatOrder(number)
  return { appid, partnerid, prepayid, nonceStr: noncestr, timeStamp: String(timestamp), paySign: sign }
}
export function alipayOrder(number: string) {
  const order = `app_id=2021000000000000&out_trade_no=${number}`
  return `${order}&sign=${signature(order)}`
}
export const unionPayOrder = (number: string) => `TN${number}`

export const cashierOf = (c: Call, number: string) =>
  new URL(`/switches/cashier?order=${number}`, c.req.url).href
/** The bank's page arrives as HTML with a form that submits itself to the cashier. */
export const bankPage = (address: string) =>
  `<!doctype html><meta charset="utf-8"><form action="${address}" method="post">正在前往银行…</form>
<script>document.forms[0].submit()</script>`

switches.get('/payments', (c) => {
  const bill = findBill(c.var.world, c.req.query('order') ?? '')
  return c.json(bill ? { title: bill.title, amount: bill.amount } : {})
})

interface Payment {
  service: string
  order: string
  result: Parameters<Bill['settle']>[0]
}

/** Whether a service accepts what the app has passed to it: everything that the server has signed, unchanged. */
const isSigned: Record<string, ((order: string) => boolean) | undefined> = {
  微信支付(order) {
    const sent = JSON.parse(order) as WeChatOrder & { sign?: string }
    return sent.sign === weChatSignature(sent)
  },
  支付宝(order) {
    const [signed, sign] = order.split('&sign=')
    return sign === signature(signed)
  },
  云闪付(order) {
    const sent = JSON.parse(order) as { order?: string; backScheme?: string }
    return /^TN\w+$/.test(sent.order ?? '') && Boolean(sent.backScheme)
  },
}

switches.post('/payments', async (c) => {
  const { service, order, result } = await c.req.json<Payment>()
  const bill = findBill(c.var.world, order)
  const isAccepted = bill && (isSigned[service]?.(order) ?? true)
  const refused = isAccepted ? notify(c.var.world, bill, result) : '支付参数有误'
  return c.json(refused ? { refused } : {})
})
