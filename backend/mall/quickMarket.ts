import { orderStates } from '../../src/common/orders/states'
import { isSoldBy } from '../records/book'
import type { Call } from '../servers'

/**
 * Quick sales that buyers collect at the user's store, newest first. Paid ones are left out until their goods have
 * arrived.
 */
export function fetchedAtStore(c: Call) {
  const { shops, orders } = c.var.world
  const store = shops.ofOwner(c.var.user.userId)
  return orders.all
    .filter((order) => !order.isPurchase && order.pickUp && !order.cancelled)
    .flatMap((order) => order.shops.map((shop) => ({ order, shop })))
    .filter(
      ({ order, shop }) =>
        shop.kind === 8 && shop.state !== orderStates.toConfirm && store && isSoldBy(store, order, shop),
    )
    .sort((a, b) => b.order.createdAt - a.order.createdAt)
}
