import { orderStates } from '../../src/common/orders/states'
import type { Order, OrderLine } from './order'
import type { User } from './users'
import { voucherKinds } from './vouchers'

interface Span {
  from: number
  /** Exclusive. */
  to: number
}

/** Order lines that buyers have paid and not returned. All statistics are based on them. */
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

/** The vouchers spent on these lines, in fen. */
export const vouchersFor = (lines: OrderLine[], kinds = voucherKinds) =>
  lines.reduce((sum, { paid }) => kinds.reduce((all, kind) => all + paid[kind], sum), 0)

/** Growth in percent compared with the previous period. */
export const riseSince = (before: number, now: number) =>
  before ? Math.round(((now - before) / before) * 10_000) / 100 : now ? 100 : 0
