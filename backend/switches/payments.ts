import type { World } from '../records/world'
import type { Call } from '../servers'
import { switches } from './page'

export interface Bill {
  title: string
  /** In yuan. */
  amount: string
  /**
   * Called with the payment's result. Returns a reason when the order cannot take the money: it is already paid or
   * cancelled.
   */
  settle: (result: 'success' | 'cancel' | 'failed') => string | void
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

/** What each payment service receives. All of them contain the number of the bill. */
export const weChatOrder = (number: string) => ({
  appid: 'wx0000000000000000',
  partnerid: '1900000001',
  prepayid: `wx${number}`,
  noncestr: number.slice(-6),
  timestamp: Math.floor(Date.now() / 1000),
  sign: 'stand-in',
  package: 'Sign=WXPay',
})
export const alipayOrder = (number: string) => `app_id=2021000000000000&out_trade_no=${number}&sign=stand-in`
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

switches.post('/payments', async (c) => {
  const { order, result } = await c.req.json<{ order: string; result: Parameters<Bill['settle']>[0] }>()
  const refused = findBill(c.var.world, order)?.settle(result)
  return c.json(refused ? { refused } : {})
})
