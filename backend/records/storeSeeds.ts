import { orderStates, type OrderState } from '../../src/common/orders/states'
import { day, hour, minute } from '../dates'
import type { createAddresses } from './addresses'
import type { createCatalogue } from './catalogue'
import { stockOfStore, stockUp } from './catalogue/storeStock'
import { pay, receive, ship } from './order'
import type { createOrders, NewOrder } from './orders'
import { sendParcel, travel } from './parcels'
import type { createUsers } from './users'

const storeId = '502'

/** Goods received recently: part of the name, quantity, and how the store sells them. */
const arrived: [name: string, count: number, delivery?: string][] = [
  ['谷物棒', 24, '2,1'],
  ['植萃洗护套装', 18, '2'],
  ['椴树雪蜜', 30, '1'],
  ['工厂直供乳胶枕', 16],
  ['草本养生茶', 40],
]

interface Sale extends Pick<NewOrder, 'kind' | 'channel' | 'pickUp' | 'note'> {
  goods: string
  count?: number
  buyer: string
  ago: number
  state: OrderState
}
const byVouchers = { kind: 1, channel: 10 } as const
const green = { kind: 7, channel: 110 } as const

const { toShip, toReceive, received } = orderStates

/** The store's sales of these goods, newest first: an order for every state that its lists can show. */
const sales: Sale[] = [
  {
    ...byVouchers,
    goods: '五常大米',
    buyer: '宋语桐',
    ago: 35 * minute,
    state: toShip,
    note: '请送到小区南门，谢谢',
  },
  { ...byVouchers, goods: '苹果礼盒', buyer: '方远', ago: 2 * hour, state: toReceive, pickUp: true },
  { ...green, goods: '谷物棒', count: 2, buyer: '周大山', ago: 5 * hour, state: toShip },
  { ...byVouchers, goods: '山茶油', buyer: '江牧野', ago: 1.5 * day, state: toReceive },
  { ...green, goods: '植萃洗护套装', buyer: '秦川', ago: 2 * day, state: toReceive, channel: 102 },
  { ...byVouchers, goods: '高山绿茶', buyer: '何晚秋', ago: 6 * day, state: received },
  { ...byVouchers, goods: '土鸡蛋', count: 2, buyer: '秦川', ago: 11 * day, state: received, pickUp: true },
  { ...green, goods: '谷物棒', buyer: '周大山', ago: 15 * day, state: received },
]

interface Records extends Pick<ReturnType<typeof createCatalogue>, 'goods'> {
  orders: ReturnType<typeof createOrders>
  users: ReturnType<typeof createUsers>
  addresses: ReturnType<typeof createAddresses>
}

/** Seeds the franchise store's stock and its sales. */
export function seedStore({ goods, orders, users, addresses }: Records) {
  const now = Date.now()
  for (const [name, count, delivery] of arrived) {
    const supplied = goods.named(name)!
    stockUp(goods, storeId)([{ goods: supplied, sku: supplied.skus[0]!, count }])
    const own = stockOfStore(goods, storeId).find(({ suppliedBy }) => suppliedBy?.goodsId === supplied.id)!
    if (delivery) Object.assign(own, { state: 'selling', delivery })
  }

  const before = orders.all.length
  for (const { goods: name, count = 1, buyer: nickname, ago, state, ...options } of sales.toReversed()) {
    const found = stockOfStore(goods, storeId).find((each) => each.name.includes(name))!
    const sku = found.skus[0]!
    const lines = [{ goods: found, sku, count, price: sku.price, from: sku }]
    const buyer = users.all.find((user) => user.nickname === nickname)!
    const {
      name: consigneeName,
      phone: consigneePhone,
      province,
      city,
      county,
      detailed,
    } = addresses.of(buyer.userId)[0]!
    const address = { consigneeName, consigneePhone, province, city, county, detailed }
    const at = now - ago
    const vouchers = { lunvar: options.kind === 1 ? sku.price * count : 0, promotion: 0 }
    buyer.vouchers.receive('lunvar', vouchers.lunvar, {
      orderNumber: `G${at}`,
      goodsName: '会员购物礼',
      at: at - day,
    })
    // Restores the stock that a seeded order takes.
    sku.stock += count
    const order = orders.place({ ...options, buyer, lines, address, vouchers, at })
    if (typeof order === 'string') throw new Error(`${name}: ${order}`)
    // Vouchers pay when the order is placed.
    pay(order, options.channel, options.kind === 1 ? at : at + minute)
    for (const shop of order.shops) {
      if (state === toShip) continue
      if (!order.pickUp) {
        const parcel = sendParcel(at + 4 * hour)
        travel(parcel)
        ship(shop, [parcel])
      }
      if (state === received) receive(shop, at + 3 * day)
    }
  }
  // Moves these orders to the end: the list is sorted newest first, and these are older than most.
  orders.all.push(...orders.all.splice(0, orders.all.length - before))
}
