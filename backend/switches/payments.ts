import type { World } from '../records/world'
import { switches } from './page'

export interface Bill {
  title: string
  /** In yuan. */
  amount: string
  /** The payment service tells how it ended. A text refuses the money: the order has been paid or cancelled. */
  settle: (result: 'success' | 'cancel' | 'failed') => string | void
}

/** Finds the bill of an order by what the app hands to the payment service: a prepay id, an order text, a number. */
type FindBill = (world: World, order: string) => Bill | undefined

const finders: FindBill[] = []

/**
 * The payment services' side of the stand-in. Every area that takes money adds its bills; the app's played payment
 * sheet shows them and tells the outcome.
 */
export const addBills = (find: FindBill) => void finders.push(find)

export function findBill(world: World, order: string) {
  for (const find of finders) {
    const bill = find(world, order)
    if (bill) return bill
  }
  return undefined
}

switches.get('/payments', (c) => {
  const bill = findBill(c.var.world, c.req.query('order') ?? '')
  return c.json(bill ? { title: bill.title, amount: bill.amount } : {})
})

switches.post('/payments', async (c) => {
  const { order, result } = await c.req.json<{ order: string; result: Parameters<Bill['settle']>[0] }>()
  const refused = findBill(c.var.world, order)?.settle(result)
  return c.json(refused ? { refused } : {})
})
