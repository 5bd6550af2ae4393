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

/**
 * How a store buys sold goods from the maker. Buyers of at least the minimum quantity receive a parcel; all other sales
 * of a specification are ordered together.
 */
export type StockUpWay =
  /** One buyer's goods, sent by the maker to the buyer. */
  | 'direct'
  /** Several sales that reach the minimum quantity, sent to one place where the buyers collect them. */
  | 'together'
  /** The same below the minimum quantity, so that the store may reject the purchase. */
  | 'tooFew'

/** Sales that are paid but not yet bought from the maker. */
export interface Waiting {
  /** Number of the first order. */
  number: string
  way: StockUpWay
  goods: OrderedGoods
  sku: OrderedSku
  pieces: number
  /** Oldest first. */
  sales: Order[]
}

/** A store's purchase of goods that its salesperson has sold. */
export interface QuickPurchase {
  order: Order
  made: ShopOrder
  line: OrderLine
  /** The buyers' orders that this purchase fulfils. */
  sales: Order[]
}

/** Freight in fen. Free from the minimum quantity on. */
const freightOf = ({ way }: Waiting) => (way === 'tooFew' ? 1_200 : 0)

type Records = Pick<ReturnType<typeof createCatalogue>, 'goods' | 'shops'> & {
  orders: ReturnType<typeof createOrders>
  users: ReturnType<typeof createUsers>
}

/** The only line of a quick sale, which always has one specification from one maker. */
export function onlyLine(order: Order) {
  const [shop] = order.shops
  const [line] = shop?.lines ?? []
  if (!shop || !line) throw new Error(`${order.number} is empty`)
  return { shop, line }
}

/** The salesperson's commission on an order. */
export function commissionOf(order: Order) {
  const { line } = onlyLine(order)
  return line.state === orderStates.refunded
    ? 0
    : Math.round((paidFor([line]).cash * line.goods.commission) / 100)
}

/**
 * Quick sales: a salesperson sells a maker's goods, and once buyers have paid, the salesperson's store buys them from
 * the maker. Sales and purchases are ordinary orders; this record links each purchase to its sales.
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
      const key = sale.pickUp ? onlyLine(sale).line.sku.id : sale.number
      groups.set(key, [...(groups.get(key) ?? []), sale])
    }
    return [...groups.values()]
      .map((sales): Waiting => {
        const first = sales[0]!
        const { shop, line } = onlyLine(first)
        const { goods, sku } = line
        const pieces = sales.reduce((sum, sale) => sum + onlyLine(sale).line.count, 0)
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
    /** Newest first. */
    purchases,
    waitingFor,
    freightOf,

    /** Finds goods for quick sales by a part of their name. */
    goodsNamed: (name: string) =>
      goods.all.find((each) => supplyKind(each) === 'quick' && each.name.includes(name)),

    /** Prepares an order of a maker's goods, with or without a salesperson. Returns the reason when it is refused. */
    saleFor(skuId: string | undefined, count: number, salesman?: User) {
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
      const sale = this.saleFor(skuId, count, salesman)
      return typeof sale === 'string' ? sale : orders.place({ ...sale, buyer, channel: 1, address, at })
    },

    /** The salesperson asks the store to buy waiting sales. Goods for a single buyer are always sent to that buyer. */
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
        // The sales have already taken these pieces from the maker's stock.
        lines: [{ goods, sku, count: pieces, price: sku.cost, from: { stock: pieces, sold: 0 } }],
        address: (way === 'direct' && sales[0]?.shops[0]?.address) || place,
        freight: freightOf(waiting),
        at,
      })
      if (typeof order === 'string') return order
      const { shop: made, line } = onlyLine(order)
      const purchase: QuickPurchase = { order, made, line, sales }
      purchases.unshift(purchase)
      return purchase
    },

    /** Updates the sales after their purchase has been sent or received. */
    follow() {
      for (const { order, made, sales } of purchases) {
        if (isUnpaid(order) || order.cancelled) continue
        for (const sale of sales) {
          const { shop } = onlyLine(sale)
          const isThere = sale.pickUp ? made.receivedAt !== undefined : made.parcels.length > 0
          if (shop.state === orderStates.toConfirm && isThere) shop.state = orderStates.toReceive
          if (sale.pickUp) continue
          // The maker's parcels go directly to the buyer.
          shop.parcels = made.parcels
          if (shop.receivedAt) receive(made, shop.receivedAt)
        }
      }
    },
  }
}
