/**
 * State of an order and its payment, as reported by a server. `closed`: the order was cancelled or has expired.
 * `unknown`: the server has responded without stating it, for instance because it is busy. `failed`: why the payment
 * failed. With `isOver`, the order cannot be paid any more.
 */
export type PayState = 'paid' | 'unpaid' | 'closed' | 'unknown' | { failed: string; isOver?: boolean }

/** Whether the server states a result. Otherwise only the buyer can say whether they have paid. */
export const isSettled = (state: PayState | undefined) =>
  state !== undefined && state !== 'unpaid' && state !== 'unknown'
