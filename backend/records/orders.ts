import type { OrderAddress } from '../../src/common/api/address'
import type { OrderCounts } from '../../src/common/api/mine'
import { orderStates, type OrderState } from '../../src/common/orders/states'
import { couponDiscount, isExpired, type HeldCoupon } from './catalogue/coupons'
import { returnStock, takeStock, type Stocked } from './catalogue/stock'
import { kindOfResale } from './catalogue/storeStock'
import {
  isInRefund,
  isUnpaid,
  pay,
  priceOf,
  type Order,
  type OrderKind,
  type OrderedGoods,
  type OrderedSku,
  type OrderLine,
  type ShopOrder,
} from './order'
import type { User } from './users'

export interface NewOrder {
  buyer: User
  kind: OrderKind
  channel: number
  lines: {
    goods: OrderedGoods
    sku: OrderedSku
    count: number
    price: number
    from: Stocked
  }[]
  address: OrderAddress
  pickUp?: boolean
  note?: string
  /** Maximum of vouchers that the buyer wants to spend. */
  vouchers?: { lunvar: number; promotion: number }
  coupon?: HeldCoupon
  isPurchase?: boolean
  offline?: boolean
  /** Adds received goods to the franchise store's stock. */
  stockUp?: ShopOrder['stockUp']
  isDirect?: boolean
  salesman?: User
  store?: string
  freight?: number
  /** A franchise store's price factor: 0.95 is a discount of 5 %. */
  factor?: number
  /** The amount that the buyer has confirmed. A higher price is refused. */
  atMost?: number
  /** Pays when the order is placed, or returns the reason why not: then no order is created. */
  payAtOnce?: (due: number) => string | undefined
  at?: number
  older?: boolean
  roomNo?: string
  key?: string
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

/** Splits an amount in proportion to weights, without rounding losses. */
function spread(amount: number, weights: number[]) {
  let [left, weight] = [amount, sum(weights)]
  return weights.map((part) => {
    const share = weight && Math.round((left * part) / weight)
    left -= share
    weight -= part
    return share
  })
}

export function createOrders() {
  const all: Order[] = []
  let last = 700_000
  const nextId = () => String(++last)
  const numbered = (at: number) => `${new Date(at).toISOString().slice(0, 10).replaceAll('-', '')}${nextId()}`

  /**
   * Places an order and takes its goods, vouchers and coupon. If one is missing, nothing is taken and the reason is
   * returned.
   */
  function place(input: NewOrder): Order | string {
    const { buyer, coupon, factor = 1, at = Date.now(), vouchers = { lunvar: 0, promotion: 0 } } = input
    const prices = input.lines.map(priceOf)
    const discounts = spread(sum(prices) - Math.round(sum(prices) * factor), prices)

    const ofCoupon = input.lines.map(({ goods }) => goods.shopId === coupon?.coupon.shopId)
    const offered = prices.filter((_, index) => ofCoupon[index])
    const off = coupon ? couponDiscount(coupon.coupon, sum(offered)) : 0
    if (coupon && (coupon.used || isExpired(coupon.coupon) || !off)) return '优惠券不可用'
    const coupons = spread(
      off,
      prices.map((price, index) => (ofCoupon[index] ? price : 0)),
    )

    const due = prices.map((price, index) => price - (discounts[index] ?? 0) - (coupons[index] ?? 0))
    const lunvar = Math.min(vouchers.lunvar, sum(due))
    const promotion = Math.min(vouchers.promotion, sum(due) - lunvar)
    if (lunvar > buyer.vouchers.lunvar || promotion > buyer.vouchers.promotion) return '提货劵余额不足'
    const lunvars = spread(lunvar, due)
    const promotions = spread(
      promotion,
      due.map((amount, index) => amount - (lunvars[index] ?? 0)),
    )

    const cash = sum(due) - lunvar - promotion
    if (cash > (input.atMost ?? Infinity)) return '商品价格有变化'
    const short = takeStock(input.lines)
    if (short) return '库存不足'
    const refusal = input.payAtOnce?.(cash)
    if (refusal) {
      returnStock(input.lines)
      return refusal
    }
    const number = numbered(at)
    const spent = { orderNumber: number, goodsName: input.lines[0]?.goods.name ?? '', at }
    buyer.vouchers.spend('lunvar', lunvar, spent)
    buyer.vouchers.spend('promotion', promotion, spent)
    if (coupon) coupon.used = true

    const lines = input.lines.map(({ goods, sku, count, price, from }, index) => {
      const [discount = 0, ofCoupon = 0] = [discounts[index], coupons[index]]
      const [ofLunvar = 0, ofPromotion = 0] = [lunvars[index], promotions[index]]
      const cash = priceOf({ price, count }) - discount - ofCoupon - ofLunvar - ofPromotion
      const line: OrderLine = {
        id: nextId(),
        number: `D${nextId()}`,
        goods: { ...goods },
        sku: { ...sku },
        price,
        count,
        paid: { discount, coupon: ofCoupon, lunvar: ofLunvar, promotion: ofPromotion, cash },
        from,
      }
      return { shopId: goods.shopId, line }
    })
    /** Goods resold by a store determine the kind of order, wherever the buyer has found them. */
    const kindIn = (shopId: string) => {
      const ofShop = input.lines.filter(({ goods }) => goods.shopId === shopId)
      return ofShop.map(({ goods }) => kindOfResale(goods)).find(Boolean) ?? input.kind
    }
    const order: Order = {
      number,
      buyer,
      isPurchase: input.isPurchase ?? false,
      offline: input.offline ?? false,
      isDirect: input.isDirect ?? false,
      salesman: input.salesman,
      store: input.store,
      freight: input.freight ?? 0,
      channel: input.channel,
      pickUp: input.pickUp ?? false,
      note: input.note ?? '',
      createdAt: at,
      cancelled: false,
      coupon,
      roomNo: input.roomNo,
      key: input.key,
      shops: [...new Set(lines.map(({ shopId }) => shopId))].map((shopId) => ({
        id: nextId(),
        serialNumber: `S${numbered(at)}`,
        shopId,
        kind: kindIn(shopId),
        state: orderStates.toPay,
        lines: lines.filter((each) => each.shopId === shopId).map(({ line }) => line),
        address: input.address,
        parcels: [],
        older: input.older ?? false,
        stockUp: input.stockUp,
      })),
    }
    all.unshift(order)
    if (input.payAtOnce) pay(order)
    return order
  }

  return {
    /** Newest first. */
    all,
    place,
    /** A user's orders, without cancelled ones. */
    of: (user: User) => all.filter((order) => order.buyer === user && !order.cancelled),
    byNumber: (number: string | undefined) => all.find((order) => order.number === number),
    byKey: (user: User, key: string) => all.find((order) => order.buyer === user && order.key === key),
    /** A shop's part of an order, by id or serial number. */
    ofShop(id: string | undefined) {
      for (const order of all) {
        const shop = order.shops.find((each) => each.id === id || each.serialNumber === id)
        if (shop) return { order, shop }
      }
      return undefined
    },
  }
}

/** Counts for the shortcuts on the "mine" tab. An unpaid order counts once, however many shops it has. */
export function countOrders(own: Order[]) {
  const unPaid = own.filter(isUnpaid).length
  const shops = own.flatMap((order) => order.shops)
  const count = (state: OrderState) => shops.filter((shop) => shop.state === state).length
  return {
    unPaid,
    unShipped: count(orderStates.toShip),
    unReceived: count(orderStates.toReceive),
    unEvaluated: count(orderStates.received),
    refunding: shops.filter(isInRefund).length,
  } satisfies OrderCounts
}
