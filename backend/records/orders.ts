import type { OrderAddress } from '../../src/common/api/address'
import type { User } from './users'

/** An order of the mall. */
export interface Order {
  id: string
  userId: string
  /** 0 to pay, 3 to ship, 4 to receive, 5 to review, 6 reviewed, 7 refunded, 8 refund asked for, 11 refunding. */
  state: 0 | 3 | 4 | 5 | 6 | 7 | 8 | 11
  address?: OrderAddress
}

/** Sends an order elsewhere, as long as its goods are still there. Answers whether it could. */
export function redirectOrder(order: Order, address: OrderAddress) {
  if (order.state !== 0 && order.state !== 3) return false
  order.address = address
  return true
}

/** The shopper has orders in every state. */
export const orders = (): Order[] =>
  ([0, 0, 3, 4, 4, 4, 5, 5, 6, 6, 7, 8, 11] as const).map((state, index) => ({
    id: String(2026010100001 + index),
    userId: '1001',
    state,
  }))

/** Which states a shortcut of the "mine" tab counts. */
const counted = {
  unPaid: [0],
  unShipped: [3],
  unReceived: [4],
  unEvaluated: [5],
  refunding: [8, 11],
}

export function countOrders(all: Order[], user: User) {
  const own = all.filter((order) => order.userId === user.userId)
  return Object.fromEntries(
    Object.entries(counted).map(([key, states]) => [
      key,
      own.filter((order) => states.includes(order.state)).length,
    ]),
  )
}
