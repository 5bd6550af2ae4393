import { linesOf, paidFor, type Order } from '../records/order'
import { addSwitches } from './page'

const isPaidWithMoney = (order: Order) => {
  const { cash, lunvar } = paidFor(linesOf(order))
  return order.paidAt && cash && !lunvar
}

/** Vouchers that shops give to customers for their purchases. */
addSwitches('提货券', [
  {
    label: '商家赠送50元提货券',
    ask: '用户手机号',
    run({ users, orders }, phone) {
      const user = users.byPhone(phone)
      if (!user) return `没有手机号为“${phone}”的用户`
      const order = orders.of(user).find(isPaidWithMoney)
      const [shop] = order?.shops ?? []
      if (!order || !shop) return `${user.nickname}还没有付过款的订单`
      const goodsName = shop.lines[0]?.goods.name ?? ''
      user.vouchers.receive('lunvar', 5_000, { orderNumber: order.number, goodsName, shopId: shop.shopId })
      return `${user.nickname}获赠提货券50.00`
    },
  },
])
