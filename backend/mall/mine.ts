import { isMemberOrder } from '../records/order'
import { countOrders } from '../records/orders'
import { form, mall, ok, signedIn } from '../servers'

/** What the "mine" tab shows of its user, and what the mall's office has set for it. */

mall.post('/api/common/listByCode', (c) => {
  const { code = [] } = form<{ code: string[] }>(c)
  return ok(
    c,
    c.var.world.configItems.filter(({ appCode }) => code.includes(appCode)),
  )
})

mall.post('/api/vrelorder/ymOrderCount', signedIn, (c) =>
  ok(c, countOrders(c.var.world.orders.of(c.var.user).filter(isMemberOrder))),
)

mall.post('/api/common/hotline/list', (c) => ok(c, [{ phone: '12315' }]))
