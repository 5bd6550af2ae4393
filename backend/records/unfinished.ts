import type { ClosureObstacle } from '../../src/common/api/account'
import { orderStates, type OrderState } from '../../src/common/orders/states'
import { yuan } from '../money'
import { balanceOf, isSoldBy, type Wallet } from './book'
import { isMemberOrder, isQuickSale, isUnpaid, type Order, type ShopOrder } from './order'
import type { Shop } from './catalogue/shops'
import type { User } from './users'
import type { World } from './world'

const { toConfirm, toShip, toReceive, refundAsked, refunding } = orderStates
const open: OrderState[] = [toConfirm, toShip, toReceive, refundAsked, refunding]

/** An unpaid order is a single entry in the buyer's list, however many shops it has. */
const openEntries = (orders: Order[]) =>
  orders.reduce(
    (sum, order) =>
      sum +
      (isUnpaid(order)
        ? Number(!order.offline)
        : order.shops.filter(({ state }) => open.includes(state)).length),
    0,
  )

type Obstacle = readonly [where: ClosureObstacle, message: string]

/** Open orders, by the list in which the user finds them. */
function* openOrders({ orders, shops }: World, user: User): Generator<Obstacle> {
  const bought = (fits: (order: Order) => boolean) => openEntries(orders.of(user).filter(fits))
  const shop = shops.ofOwner(user.userId)
  const sold = (fits: (order: Order, part: ShopOrder, shop: Shop) => boolean) =>
    orders.all
      .filter(({ paidAt }) => paidAt)
      .flatMap((order) => order.shops.map((part) => ({ order, part })))
      .filter(({ order, part }) => shop && open.includes(part.state) && fits(order, part, shop)).length

  const lists = [
    ['memberOrders', '笔订单', bought(isMemberOrder)],
    ['quickSales', '笔快消订单', bought(isQuickSale)],
    ['purchases', '笔进货订单', bought(({ isPurchase, salesman }) => isPurchase && !salesman)],
    ['salesPurchases', '笔销售员订单', bought(({ isPurchase, salesman }) => isPurchase && Boolean(salesman))],
    ['shopOrders', '笔店铺订单', sold((order, part, { id }) => isMemberOrder(order) && part.shopId === id)],
    ['supplies', '笔供货订单', sold((order, part, { id }) => order.isPurchase && part.shopId === id)],
    [
      'pickUps',
      '笔待自提的快消订单',
      sold((order, part, own) => isQuickSale(order) && order.pickUp && isSoldBy(own, order, part)),
    ],
  ] as const
  for (const [where, name, count] of lists) if (count) yield [where, `您还有 ${count} ${name}未完成`]
}

/** Money that the mall still keeps for the user, including open withdrawals. */
function* moneyLeft({ shops, book, liveAccounts }: World, user: User): Generator<Obstacle> {
  const shopId = shops.ofOwner(user.userId)?.id ?? ''
  const accounts: [ClosureObstacle, name: string, owner: string, ...Wallet[]][] = [
    ['sales', '店铺账户', shopId, 'sales'],
    ['register', '好收银账户', shopId, 'register'],
    ['vouchers', '提货券账户', shopId, 'lunvar', 'promotion'],
    ['commission', '宣传销售账户', shopId, 'commission'],
    ['funds', '货款账户', shopId, 'funds'],
    ['liveIncome', '直播收入', liveAccounts.of(user).id, 'liveIncome'],
  ]
  for (const [where, name, owner, ...wallets] of accounts) {
    const { total } = balanceOf(book.of(owner, ...wallets))
    if (total > 0) yield [where, `您的${name}还有 ¥${yuan(total)}`]
  }
}

/** The first item that a user has to settle before closing the account. */
export function unfinishedOf(world: World, user: User): Obstacle | undefined {
  const [first] = [...openOrders(world, user), ...moneyLeft(world, user)]
  return first
}
