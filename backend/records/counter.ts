import { day, minute } from '../dates'
import type { createShops, Shop } from './catalogue/shops'
import { pay, type Order, type OrderedGoods } from './order'
import type { createOrders, NewOrder } from './orders'
import type { User } from './users'
import { createVouchers } from './vouchers'

type Orders = ReturnType<typeof createOrders>
type Shops = ReturnType<typeof createShops>

/** An anonymous customer at a shop's counter. */
const anonymousBuyer: User = {
  userId: '0',
  phone: '',
  password: '',
  nickname: '店内顾客',
  avatar: '',
  adManagement: '0',
  vouchers: createVouchers(),
}
const nowhere = { consigneeName: '', consigneePhone: '', province: '', city: '', county: '', detailed: '' }

const weighed: Omit<OrderedGoods, 'shopId'> = {
  id: '',
  typeId: '',
  name: '店内商品',
  point: '',
  pictures: [],
  detail: '',
  productType: 0,
  commission: 0,
  franchise: false,
  state: 'selling',
  delivery: '1',
  minimum: 1,
  refundable: false,
  supportsPoints: false,
  listedAt: 0,
}

/** Goods weighed at the counter, of which only the price in fen is known. */
export const counterSale = (
  shop: Shop,
  price: number,
  more: Pick<NewOrder, 'channel' | 'note'>,
): NewOrder => ({
  ...more,
  buyer: anonymousBuyer,
  kind: 0,
  offline: true,
  pickUp: true,
  address: nowhere,
  lines: [
    {
      goods: { ...weighed, shopId: shop.id },
      sku: { id: '', name: '散装称重', picture: shop.logo, price, cost: price, marketPrice: price },
      count: 1,
      price,
      from: { stock: Infinity, sold: 0 },
    },
  ],
})

/** Earlier voucher sales of the franchise store: days ago, kind of vouchers, amount in fen, and the salesperson. */
const earlier = [
  [0, 'lunvar', 8_600, '1004'],
  [2, 'promotion', 12_800, '1004'],
  [9, 'lunvar', 26_400, '1002'],
  [33, 'lunvar', 41_200, '1004'],
  [41, 'promotion', 9_900, '1002'],
  [66, 'lunvar', 18_800, '1002'],
  [98, 'lunvar', 52_300, '1004'],
  [130, 'promotion', 30_500, '1004'],
  [171, 'lunvar', 23_900, '1002'],
  [402, 'lunvar', 64_000, '1004'],
] as const

export function seedCounterSales(orders: Orders, shops: Shops) {
  const store = shops.byId('502')!
  for (const [ago, kind, price, inviterId] of earlier) {
    const at = Date.now() - ago * day - 5 * minute
    const vouchers = { lunvar: 0, promotion: 0, [kind]: price }
    const buyer = { ...anonymousBuyer, inviterId, vouchers: createVouchers(vouchers) }
    const sale = counterSale(store, price, { channel: 10, note: '' })
    const order = orders.place({ ...sale, buyer, vouchers, at })
    if (typeof order === 'string') throw new Error(order)
    pay(order, 10, at)
    // Moves the order to the end: the list is sorted newest first.
    orders.all.push(...orders.all.splice(0, 1))
  }
}

/** Simulates customers whose payment code a shop has scanned. */
export function createCounter() {
  /** Orders whose customers still have to enter their password, with the payment channel. */
  const waiting = new Map<Order, number>()
  return {
    customer: 'pays' as 'pays' | 'refuses' | 'hesitates',
    /** Charges the customer. Returns the reason when the payment fails or is pending. */
    charge(order: Order, channel: number) {
      if (order.cancelled) return '订单已取消'
      if (order.paidAt) return '订单已支付，请勿重复收款'
      if (waiting.has(order)) return '顾客正在支付，请勿重复收款'
      if (this.customer === 'refuses') return '顾客取消了支付'
      if (this.customer === 'hesitates') {
        waiting.set(order, channel)
        return '等待顾客输入支付密码'
      }
      pay(order, channel)
      return undefined
    },
    /** Lets all waiting customers pay or cancel. Returns their number. */
    decide(pays: boolean) {
      const decided = [...waiting]
      waiting.clear()
      for (const [order, channel] of decided) if (pays) pay(order, channel)
      return decided.length
    },
  }
}
