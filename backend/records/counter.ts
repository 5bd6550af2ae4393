import { pay, type NewOrder, type Order } from './orders'
import type { Shop } from './catalogue/shops'
import type { User } from './users'
import { createVouchers } from './vouchers'

/** Buys at counters without an account of the mall. */
const somebody: User = {
  userId: '0',
  phone: '',
  password: '',
  nickname: '店内顾客',
  avatar: '',
  adManagement: '0',
  vouchers: createVouchers(),
}
const nowhere = { consigneeName: '', consigneePhone: '', province: '', city: '', county: '', detailed: '' }

/** Goods that were weighed at the counter: only their price is known, in fen. */
export const counterSale = (
  shop: Shop,
  price: number,
  more: Pick<NewOrder, 'channel' | 'note' | 'key'>,
): NewOrder => ({
  ...more,
  buyer: somebody,
  kind: 0,
  offline: true,
  pickUp: true,
  address: nowhere,
  lines: [
    {
      goods: { id: '', shopId: shop.id, name: '店内商品', refundable: false },
      sku: { id: '', name: '散装称重', picture: shop.logo },
      count: 1,
      price,
      from: { stock: Infinity, sold: 0 },
    },
  ],
})

/** What customers do on their phones once the shop has scanned their payment code. */
export function createCounter() {
  /** Those who have still to type their password, with what they pay by. */
  const waiting = new Map<Order, number>()
  return {
    customer: 'pays' as 'pays' | 'refuses' | 'hesitates',
    /** Asks for the money; a text tells why it has not come. */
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
    /** Those who were waited for pay, or leave. Answers how many. */
    decide(pays: boolean) {
      const decided = [...waiting]
      waiting.clear()
      for (const [order, channel] of decided) if (pays) pay(order, channel)
      return decided.length
    },
  }
}
