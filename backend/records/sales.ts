import type { Order } from './orders'
import type { User } from './users'
import type { VoucherKind } from './vouchers'

interface Span {
  from: number
  /** No longer part of it. */
  to: number
}

/** What a shop has taken in vouchers for goods that their buyers have kept, in fen: all statistics come from here. */
export function voucherSales(
  orders: Order[],
  shopId: string,
  { from, to }: Span,
  kinds: VoucherKind[] = ['lunvar', 'promotion'],
  isCounted: (buyer: User) => boolean = () => true,
) {
  return orders
    .filter(({ paidAt = 0, buyer }) => paidAt >= from && paidAt < to && isCounted(buyer))
    .flatMap(({ shops }) => shops.filter((shop) => shop.shopId === shopId))
    .flatMap(({ lines }) => lines.filter((line) => line.state !== 7))
    .reduce((sum, { paid }) => kinds.reduce((all, kind) => all + paid[kind], sum), 0)
}

/** By how many percent sales have risen since the time before. */
export const riseSince = (before: number, now: number) =>
  before ? Math.round(((now - before) / before) * 10_000) / 100 : now ? 100 : 0
