/*
 * Supplies the "mine" tab with the counts of the user's orders, limited to those isMemberOrder
 * accepts, and with the rights hotline, which needs no sign-in.
 */
import { openPaths } from '../../src/common/api/openPaths'
import { oneOf, unused } from '../accepts'
import { isMemberOrder } from '../records/order'
import { countOrders } from '../records/orders'
import { mall2, ok, signedIn } from '../servers'

/** Data of the "mine" tab. */

mall2.post('/api/vrelorder/ymOrderCount', signedIn, (c) =>
  ok(c, countOrders(c.var.world.orders.of(c.var.user).filter(isMemberOrder))),
)

mall2.post(openPaths.content.queryRightsHotline, unused({ genre: oneOf(1) }), (c) =>
  ok(c, [{ phone: '12315' }]),
)
