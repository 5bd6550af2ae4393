import type { OrderAddress } from '../../src/common/api/address'
import { orderStates, type OrderState } from '../../src/common/orders/states'
import type { HeldCoupon } from './catalogue/coupons'
import type { Goods, Sku } from './catalogue/goods'
import { returnStock, type Stocked } from './catalogue/stock'
import type { Parcel } from './parcels'
import type { User } from './users'

/**
 * What people have ordered: one record, from which every list and detail of shoppers, shops and suppliers is
 * derived. An order is paid as a whole and then goes its way shop by shop. All amounts are in fen.
 */
export interface Order {
  /** By which it is paid. */
  number: string
  buyer: User
  /** Of a franchise store that buys from a supplier. */
  isPurchase: boolean
  /** Taken at the shop's own counter: nobody knows the buyer, and he leaves with the goods. */
  offline: boolean
  /** The code of what it was to be paid with, and has been paid with in the end. */
  channel: number
  /** The buyer fetches the goods at the shop; else parcels bring them. */
  pickUp: boolean
  note: string
  createdAt: number
  paidAt?: number
  /** Given up before it was paid. */
  cancelled: boolean
  shops: ShopOrder[]
  coupon?: HeldCoupon
  /** Bought of its maker directly: through a salesperson, or in the mall's zone. */
  isDirect: boolean
  /** Of such an order, and of the store's purchase that follows it: who has sold the goods. */
  salesman?: User
  /** The owner of the salesperson's store, which buys the goods in first. Without one their maker sends them. */
  store?: string
  /** What the parcels cost on top of the goods. */
  freight: number
  /** The number of the live room where it was placed. */
  roomNo?: string
  /** By which a repeated request finds it. */
  key?: string
}

/**
 * 0 ordinary, 1 for pick-up vouchers, 2 bought by a franchise store, 3 of a flash sale, 5 and 6 of the service
 * centre, 7 green sale, 8 quick sale.
 */
export type OrderKind = 0 | 1 | 2 | 3 | 5 | 6 | 7 | 8

export type { OrderState }

/** As replies name them. */
export const stateTexts: Record<OrderState, string> = {
  0: '待付款',
  1: '待确认',
  3: '待发货',
  4: '待收货',
  5: '待评价',
  6: '已评价',
  7: '退款成功',
  8: '申请退款',
  11: '退款中',
  12: '售后关闭',
}

const { toPay, toConfirm, toShip, toReceive, received, evaluated, refunded, refundAsked, refunding } =
  orderStates

export interface ShopOrder {
  id: string
  /** The number that people read. */
  serialNumber: string
  shopId: string
  kind: OrderKind
  state: OrderState
  lines: OrderLine[]
  /** Where the goods go, or who fetches them. */
  address: OrderAddress
  parcels: Parcel[]
  receivedAt?: number
  /** Where it stood when a refund was asked for: a refused one goes back there. */
  before?: OrderState
  /** Orders from before the after-sales cases ask for refunds in the older way. */
  older: boolean
  /** What was said then; the addresses of the pictures are joined by ",". */
  refundWish?: { reason: string; details: string; phone: string; pictures: string; at: number }
  /** Why the shop has refused it. */
  refundRefusal?: string
  refundedAt?: number
  /** Takes what has arrived into the stock of the franchise store that has bought it. */
  stockUp?: (lines: OrderLine[]) => void
}

export type OrderedGoods = Omit<Goods, 'skus'>
export type OrderedSku = Omit<Sku, keyof Stocked>

export interface OrderLine {
  id: string
  /** The line's own number, for a case about it alone. */
  number: string
  /** What was bought, as it was then: its shop may change or delete it before it arrives. */
  goods: OrderedGoods
  sku: OrderedSku
  /** Of one piece. */
  price: number
  count: number
  paid: Paid
  /** Once it goes its own way, apart from its shop's order. */
  state?: OrderState
  refundedAt?: number
  /** Of its after-sales case. */
  caseNumber?: string
  /** What it has taken its pieces from. */
  from: Stocked
}

/** How the price of a line was met. Together they make price × count. */
export interface Paid {
  /** A franchise store's discount. */
  discount: number
  coupon: number
  /** Pick-up vouchers of the two kinds. */
  lunvar: number
  promotion: number
  /** Money. */
  cash: number
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

export const priceOf = ({ price, count }: Pick<OrderLine, 'price' | 'count'>) => price * count

/** How the prices of several lines were met. */
export const paidFor = (lines: OrderLine[]): Paid => ({
  discount: sum(lines.map(({ paid }) => paid.discount)),
  coupon: sum(lines.map(({ paid }) => paid.coupon)),
  lunvar: sum(lines.map(({ paid }) => paid.lunvar)),
  promotion: sum(lines.map(({ paid }) => paid.promotion)),
  cash: sum(lines.map(({ paid }) => paid.cash)),
})
export const linesOf = (order: Order) => order.shops.flatMap((shop) => shop.lines)
/** What has not gone back to the shop; of an order that has as a whole, all of it. */
export function keptLines({ lines }: Pick<ShopOrder, 'lines'>) {
  const kept = lines.filter((line) => line.state !== 7)
  return kept.length ? kept : lines
}
/** Money goes back, or has gone, for some of it at least. */
export const isInRefund = ({ state, lines }: ShopOrder) =>
  [state, ...lines.map((line) => line.state)].some((each) => each === 7 || each === 8 || each === 11)
/** The money that an order takes. */
export const dueOf = (order: Order) => paidFor(linesOf(order)).cash + order.freight
export const isUnpaid = (order: Order) => !order.paidAt && !order.cancelled
/** Bought of its maker directly. */
export const isQuickSale = ({ isDirect }: Order) => isDirect
/** It stands among its buyer's orders; all others have lists of their own. */
export const isMemberOrder = ({ isDirect, isPurchase }: Order) => !isDirect && !isPurchase

const takenBy = (lines: OrderLine[]) => lines.map(({ from, count }) => ({ from, count }))

/** The moves of an order. Each answers whether the order stood where the move begins. */

/** Money has come in. An order takes it once. */
export function pay(order: Order, channel = order.channel, at = Date.now()) {
  if (!isUnpaid(order)) return false
  order.channel = channel
  order.paidAt = at
  for (const shop of order.shops) {
    shop.state = order.store ? toConfirm : order.pickUp ? toReceive : toShip
    if (order.offline) receive(shop, at)
  }
  return true
}

/** Gives back the goods, the vouchers and the coupon. */
export function cancel(order: Order) {
  if (!isUnpaid(order)) return false
  order.cancelled = true
  giveBack(order, linesOf(order))
  return true
}

export function ship(shop: ShopOrder, parcels: Parcel[]) {
  if (shop.state !== toShip) return false
  shop.state = toReceive
  shop.parcels = parcels
  return true
}

/** The parcels' numbers were wrong, or others have taken their place. */
export function changeParcels(shop: ShopOrder, parcels: Parcel[]) {
  if (shop.state !== toReceive || !shop.parcels.length) return false
  shop.parcels = parcels
  return true
}

/** The goods have arrived, or have been fetched. */
export function receive(shop: ShopOrder, at = Date.now()) {
  if (shop.state !== toReceive) return false
  shop.state = received
  shop.receivedAt = at
  shop.stockUp?.(shop.lines.filter((line) => line.state !== refunded))
  return true
}

export function evaluate(shop: ShopOrder) {
  if (shop.state !== received) return false
  shop.state = evaluated
  return true
}

/** The buyer wants his money back. */
export function askRefund(shop: ShopOrder) {
  if (shop.state !== toShip && shop.state !== toReceive && shop.state !== received) return false
  shop.before = shop.state
  shop.state = refundAsked
  return true
}

export function refuseRefund(shop: ShopOrder, reason?: string) {
  if (shop.state !== refundAsked && shop.state !== refunding) return false
  shop.state = shop.before ?? toShip
  shop.refundRefusal = reason
  return true
}

/** Refunds all lines of a shop's order, or some; what they had used up goes back. */
export function refund(order: Order, shop: ShopOrder, lines = shop.lines, at = Date.now()) {
  const kept = lines.filter((line) => line.state !== refunded)
  if (!order.paidAt || !kept.length) return false
  giveBack(order, kept)
  for (const line of kept) Object.assign(line, { state: refunded, refundedAt: at })
  shop.refundedAt = at
  if (shop.lines.every((line) => line.state === refunded)) shop.state = refunded
  return true
}

/** Money goes back by itself: the book reads it from the lines. */
function giveBack(order: Order, lines: OrderLine[]) {
  returnStock(takenBy(lines))
  const { lunvar, promotion } = paidFor(lines)
  const returned = { orderNumber: order.number, goodsName: `退回：${lines[0]?.goods.name}` }
  order.buyer.vouchers.giveBack('lunvar', lunvar, returned)
  order.buyer.vouchers.giveBack('promotion', promotion, returned)
  // A coupon comes back once nothing is left that it has made cheaper.
  const cheaper = linesOf(order).filter((line) => line.paid.coupon && line.state !== refunded)
  if (order.coupon && cheaper.every((line) => lines.includes(line))) order.coupon.used = false
}

/** Sends the goods elsewhere, as long as they are still at the shop. What is not paid yet goes there as a whole. */
export function redirect(order: Order, shop: ShopOrder, address: OrderAddress) {
  if (order.cancelled || (shop.state !== toPay && shop.state !== toShip)) return false
  for (const each of isUnpaid(order) ? order.shops : [shop]) each.address = address
  return true
}
