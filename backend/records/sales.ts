import { orderStates } from '../../src/common/orders/states'
import type { Order, OrderLine } from './order'
import type { User } from './users'
import { voucherKinds } from './vouchers'

interface Span {
  from: number
  /** No longer part of it. */
  to: number
}

/** What buyers have paid a shop for, and kept: all statistics come from here. */
export const soldLines = (
  orders: Order[],
  shopId: string,
  { from, to }: Span,
  isCounted: (buyer: User) => boolean = () => true,
) =>
  orders
    .filter(({ paidAt = 0, buyer }) => paidAt >= from && paidAt < to && isCounted(buyer))
    .flatMap(({ shops }) => shops.filter((shop) => shop.shopId === shopId))
    .flatMap(({ lines }) => lines.filter((line) => line.state !== orderStates.refunded))

/** The vouchers that lines have brought, in fen. */
export const vouchersFor = (lines: OrderLine[], kinds = voucherKinds) =>
  lines.reduce((sum, { paid }) => kinds.reduce((all, kind) => all + paid[kind], sum), 0)

/** By how many percent sales have risen since the time before. */
export const riseSince = (before: number, now: number) =>
  before ? Math.round(((now - before) / before) * 10_000) / 100 : now ? 100 : 0
