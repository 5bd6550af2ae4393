import type { OrderAddress } from '../../src/common/api/address'
import { orderStates } from '../../src/common/orders/states'
import type { createCatalogue } from './catalogue'
import { supplyKind } from './catalogue/goods'
import {
  isUnpaid,
  paidFor,
  receive,
  type Order,
  type OrderedGoods,
  type OrderedSku,
  type OrderLine,
  type ShopOrder,
} from './order'
import type { createOrders } from './orders'
import type { createUsers, User } from './users'

/** Who has bought at least the minimum gets his pieces sent; all others of a specification are ordered together. */
export type StockUpWay =
  /** One buyer's pieces go from the maker to him. */
  | 'direct'
  /** Enough have been sold together. They go to one place, where their buyers fetch them. */
  | 'together'
  /** The same, but the store may turn a purchase of so few down. */
  | 'tooFew'

/** What has been sold and paid, and not been bought in yet. */
export interface Waiting {
  /** Of the first of its orders. */
  number: string
  way: StockUpWay
  goods: OrderedGoods
  sku: OrderedSku
  pieces: number
  /** The first one first. */
  sales: Order[]
}

/** A store buys in what its salesperson has sold. */
export interface QuickPurchase {
  order: Order
  made: ShopOrder
  line: OrderLine
  /** The consumers' orders that it serves. */
  sales: Order[]
}

/** Below the minimum, a store pays for the parcels: in fen. */
const freightOf = ({ way }: Waiting) => (way === 'tooFew' ? 1_200 : 0)

type Records = Pick<ReturnType<typeof createCatalogue>, 'goods' | 'shops'> & {
  orders: ReturnType<typeof createOrders>
  users: ReturnType<typeof createUsers>
}

/** Every order of a quick sale is about one specification of one maker's goods. */
export function soleLine(order: Order) {
  const [shop] = order.shops
  const [line] = shop?.lines ?? []
  if (!shop || !line) throw new Error(`${order.number} is empty`)
  return { shop, line }
}

/** What a salesperson earns of what his buyer has paid. */
export function commissionOf(order: Order) {
  const { line } = soleLine(order)
  return line.state === orderStates.refunded
    ? 0
    : Math.round((paidFor([line]).cash * line.goods.commission) / 100)
}

/**
 * Quick sales: a salesperson sells a maker's goods, and when buyers have paid, his store buys them in from the maker.
 * The sales and the purchases are orders like all others; this record knows which purchase serves which sales.
 */
export function createQuickSales({ orders, goods, shops, users }: Records) {
  const purchases: QuickPurchase[] = []
  const isServed = (sale: Order) =>
    purchases.some(({ order, sales }) => !order.cancelled && sales.includes(sale))

  function waitingFor(salesman: User): Waiting[] {
    const groups = new Map<string, Order[]>()
    for (const sale of orders.all.toReversed()) {
      if (sale.salesman !== salesman || sale.isPurchase || !sale.store || !sale.paidAt || isServed(sale))
        continue
      const key = sale.pickUp ? soleLine(sale).line.sku.id : sale.number
      groups.set(key, [...(groups.get(key) ?? []), sale])
    }
    return [...groups.values()]
      .map((sales): Waiting => {
        const first = sales[0]!
        const { shop, line } = soleLine(first)
        const { goods, sku } = line
        const pieces = sales.reduce((sum, sale) => sum + soleLine(sale).line.count, 0)
        const together = pieces < goods.minimum ? 'tooFew' : 'together'
        return {
          number: shop.serialNumber,
          way: first.pickUp ? together : 'direct',
          goods,
          sku,
          pieces,
          sales,
        }
      })
      .toReversed()
  }

  return {
    /** The newest first. */
    purchases,
    waitingFor,
    freightOf,

    /** What can be sold like this, by a part of its name. */
    goodsNamed: (name: string) =>
      goods.all.find((each) => supplyKind(each) === 'quick' && each.name.includes(name)),

    /** What somebody buys of its maker, by himself or through a salesperson. A text refuses it. */
    wishFor(skuId: string | undefined, count: number, salesman?: User) {
      const found = goods.bySku(skuId)
      const isOffered = found?.goods.productType === 3 && found.goods.state === 'selling'
      if (!isOffered || found.sku.stopped) return '商品不存在或已下架'
      if (!Number.isInteger(count) || count < 1) return '购买数量不正确'
      const { goods: wanted, sku } = found
      const pickUp = count < wanted.minimum
      if (pickUp && wanted.ofMall && !salesman) return `该商品${wanted.minimum}件起购`
      const store = supplyKind(wanted) && salesman && shops.ofOwner(salesman.inviterId ?? '')
      return {
        isDirect: true,
        salesman,
        store: store?.ownerId,
        kind: 8 as const,
        lines: [{ goods: wanted, sku, count, price: sku.price, from: sku }],
        pickUp,
      }
    },
    sell(buyer: User, salesman: User, skuId: string, count: number, address: OrderAddress, at = Date.now()) {
      const wish = this.wishFor(skuId, count, salesman)
      return typeof wish === 'string' ? wish : orders.place({ ...wish, buyer, channel: 1, address, at })
    },

    /** The salesperson asks his store to buy in what waits. A single buyer's pieces go to him, wherever else is said. */
    stockUp(salesman: User, waiting: Waiting, place: OrderAddress, at = Date.now()) {
      const { way, goods, sku, sales, pieces } = waiting
      const buyer = users.byId(salesman.inviterId ?? '')
      if (!buyer || !shops.ofOwner(buyer.userId)) return '您还没有所属的专卖店'
      const order = orders.place({
        buyer,
        salesman,
        isPurchase: true,
        kind: 8,
        channel: 1,
        // The sales have taken these pieces from the maker's stock already.
        lines: [{ goods, sku, count: pieces, price: sku.cost, from: { stock: pieces, sold: 0 } }],
        address: (way === 'direct' && sales[0]?.shops[0]?.address) || place,
        freight: freightOf(waiting),
        at,
      })
      if (typeof order === 'string') return order
      const { shop: made, line } = soleLine(order)
      const purchase: QuickPurchase = { order, made, line, sales }
      purchases.unshift(purchase)
      return purchase
    },

    /** What has happened to a purchase has happened to the pieces of its buyers. */
    follow() {
      for (const { order, made, sales } of purchases) {
        if (isUnpaid(order) || order.cancelled) continue
        for (const sale of sales) {
          const { shop } = soleLine(sale)
          const isThere = sale.pickUp ? made.receivedAt !== undefined : made.parcels.length > 0
          if (shop.state === orderStates.toConfirm && isThere) shop.state = orderStates.toReceive
          if (sale.pickUp) continue
          // They are the same parcels, which the buyer gets.
          shop.parcels = made.parcels
          if (shop.receivedAt) receive(made, shop.receivedAt)
        }
      }
    },
  }
}
