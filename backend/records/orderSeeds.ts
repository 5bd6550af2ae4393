import { orderStates, type OrderState } from '../../src/common/orders/states'
import { day, hour, minute } from '../dates'
import type { createAddresses } from './addresses'
import { agree, createAfterSales, payBack, refuse, sendBack, takeToMall, type AfterSale } from './afterSales'
import type { createCatalogue } from './catalogue'
import { returnStock } from './catalogue/stock'
import { stockUp } from './catalogue/storeStock'
import { judge } from './evaluations'
import { registerFriends } from './friends'
import { askRefund, pay, receive, ship, type Order, type OrderKind, type ShopOrder } from './order'
import { createOrders, type NewOrder } from './orders'
import { sendParcel, travel } from './parcels'
import type { createUsers } from './users'

interface Seed extends Partial<
  Pick<NewOrder, 'pickUp' | 'note' | 'older' | 'isPurchase' | 'channel' | 'factor'>
> {
  /** Part of the goods' name, quantity, and index of the specification. */
  goods: [name: string, count?: number, specification?: number][]
  state: OrderState
  /** Time since the order was placed. */
  ago: number
  kind?: OrderKind
  /** Vouchers spent on the order, in fen. */
  vouchers?: { lunvar: number; promotion: number }
  /** Reason of a refund request, for orders that use the earlier refund process. */
  refund?: string
  /** State of its after-sales case. */
  afterSale?: keyof typeof afterSaleMoves
}

type Move = (sale: AfterSale, at: number) => unknown
const goBack: Move = (sale, at) => sendBack(sale, '顺丰速递', 'SF7731204500018', at)
const turnDown: Move = (sale, at) => refuse(sale, '商品已拆封使用，影响二次销售，暂不支持退货退款', at)

/** The transitions that lead to each state of a case. */
const afterSaleMoves = {
  examined: [],
  refused: [turnDown],
  toSendBack: [agree],
  sentBack: [agree, goBack],
  closed: [turnDown, takeToMall, turnDown],
  refunded: [agree, goBack, agree, payBack],
} satisfies Record<string, Move[]>

const { toPay, toShip, toReceive, received, evaluated } = orderStates

/** A franchise store's purchases from suppliers; green goods have the programme's discount. */
const purchase = { kind: 2, isPurchase: true } as const
const green = { ...purchase, factor: 0.95 }

/** By user: orders in every state that their pages can show, newest first. */
const seeds: Record<string, Seed[]> = {
  1001: [
    { goods: [['红颜草莓', 1, 1]], state: toPay, ago: 12 * minute },
    {
      goods: [['稻花香大米'], ['黄油曲奇', 2]],
      state: toPay,
      ago: 3 * hour,
      channel: 2,
      note: '周末送货，谢谢',
    },
    { goods: [['法式碎花连衣裙', 1, 2]], state: toShip, ago: 5 * hour },
    { goods: [['头层牛皮电动功能沙发'], ['六星骏枣', 12]], state: toShip, ago: 9 * hour, channel: 110 },
    { goods: [['赣南脐橙', 2]], state: toShip, ago: day, channel: 2 },
    { goods: [['黑胡椒烤肠'], ['散养土鸡蛋'], ['湛江大虾']], state: toReceive, ago: 2 * day, channel: 2 },
    { goods: [['草莓奶油蛋糕']], state: toReceive, ago: 1.2 * day, pickUp: true },
    { goods: [['降噪头戴耳机']], state: toReceive, ago: 3 * day, kind: 3, channel: 118 },
    {
      goods: [['清远走地鸡']],
      state: received,
      ago: 6 * day,
      channel: 12,
      vouchers: { lunvar: 3_000, promotion: 0 },
    },
    { goods: [['云感缓震跑鞋', 1, 3], ['棒球帽']], state: received, ago: 20 * day },
    { goods: [['抱抱熊']], state: evaluated, ago: 29.6 * day, channel: 2 },
    {
      goods: [['提货券专享 坚果']],
      state: toReceive,
      ago: 4 * day,
      kind: 1,
      channel: 10,
      vouchers: { lunvar: 15_800, promotion: 0 },
    },
    { goods: [['明前龙井', 1, 1]], state: evaluated, ago: 45 * day, channel: 114 },
    { goods: [['布艺双人沙发']], state: received, ago: 40 * day, afterSale: 'refunded' },
    { goods: [['珐琅铸铁炖锅']], state: received, ago: 8 * day, channel: 2, afterSale: 'examined' },
    { goods: [['烟台红富士苹果', 3]], state: received, ago: 9 * day, afterSale: 'toSendBack' },
    { goods: [['羊毛双面呢大衣', 1, 4]], state: received, ago: 10 * day, afterSale: 'refused' },
    { goods: [['声波电动牙刷']], state: received, ago: 25 * day, channel: 2, afterSale: 'closed' },
    { goods: [['白蜡木餐椅', 2]], state: toShip, ago: 28 * day, older: true },
  ],
  1003: [
    { ...green, goods: [['青汁粉', 10]], state: toPay, ago: 40 * minute },
    {
      ...green,
      goods: [['青汁粉', 20]],
      state: toShip,
      ago: 8 * hour,
      channel: 104,
      note: '请发最近日期的货',
    },
    { ...purchase, goods: [['五常大米', 10, 1]], state: toShip, ago: 14 * hour, channel: 118 },
    { ...green, goods: [['草本养生茶', 15]], state: toShip, ago: 1.2 * day, afterSale: 'examined' },
    { ...purchase, goods: [['百花蜜', 8]], state: toReceive, ago: 2 * day, channel: 2 },
    { ...green, goods: [['植物蛋白饮', 12]], state: toReceive, ago: 3 * day, channel: 104 },
    { ...purchase, goods: [['山茶油', 6]], state: toReceive, ago: 3.5 * day },
    { ...green, goods: [['叶黄素软糖', 10]], state: toReceive, ago: 4 * day, afterSale: 'refused' },
    { ...green, goods: [['植萃洗护套装', 6]], state: toReceive, ago: 5 * day, afterSale: 'toSendBack' },
    { ...green, goods: [['谷物棒', 8]], state: toReceive, ago: 6 * day, afterSale: 'sentBack' },
    {
      ...green,
      goods: [['青汁粉', 4, 1]],
      state: toReceive,
      ago: 9 * day,
      channel: 104,
      afterSale: 'refunded',
    },
    { ...green, goods: [['谷物棒', 10, 1]], state: received, ago: 12 * day, channel: 2 },
    { ...purchase, goods: [['椴树雪蜜', 6]], state: received, ago: 16 * day, channel: 117 },
    { ...purchase, goods: [['土鸡蛋', 20]], state: received, ago: 21 * day, channel: 104 },
    { ...purchase, goods: [['苹果礼盒', 10]], state: received, ago: 27 * day, channel: 2 },
  ],
  1004: [
    { goods: [['海南椰青', 2]], state: toShip, ago: 2 * hour, note: '请发最新鲜的' },
    { goods: [['红颜草莓', 2]], state: toReceive, ago: 4 * hour, pickUp: true },
    {
      goods: [['烟台红富士苹果'], ['海南椰青', 4]],
      state: toShip,
      ago: 30 * hour,
      older: true,
      refund: '多拍,拍错,不想要',
    },
    { goods: [['高山蓝莓']], state: toReceive, ago: 2.5 * day, channel: 2, older: true, refund: '描述不符' },
    { goods: [['高山蓝莓', 1, 1]], state: received, ago: 6.8 * day, channel: 2 },
  ],
}

type Records = ReturnType<typeof createCatalogue> & {
  users: ReturnType<typeof createUsers>
  addresses: ReturnType<typeof createAddresses>
}

/** Creates the orders and after-sales cases with the same functions as new ones. */
export function orderSeeds({ users, addresses, goods, shops, comments }: Records) {
  const orders = createOrders()
  const afterSales = createAfterSales()
  const now = Date.now()

  function order(
    userId: string,
    { state, ago, goods: wanted, vouchers, afterSale, refund, ...options }: Seed,
  ) {
    const buyer = users.byId(userId)
    const home = addresses.of(userId)[0]
    if (!buyer || !home) throw new Error(`${userId} cannot order`)
    const { name: consigneeName, phone: consigneePhone, province, city, county, detailed } = home

    const lines = wanted.map(([name, count = 1, specification = 0]) => {
      const found = options.isPurchase ? goods.supplied(name) : goods.named(name)
      const sku = found?.skus[specification]
      if (!found || !sku) throw new Error(`There is no "${name}" to order`)
      return { goods: found, sku, count, price: options.isPurchase ? sku.cost : sku.price, from: sku }
    })
    // Restores the stock that a seeded order takes.
    returnStock(lines)
    const at = now - ago
    const given = { orderNumber: `G${at}`, goodsName: '会员购物礼', at: at - day }
    buyer.vouchers.receive('lunvar', vouchers?.lunvar ?? 0, given)
    buyer.vouchers.receive('promotion', vouchers?.promotion ?? 0, given)

    const address = { consigneeName, consigneePhone, province, city, county, detailed }
    const store = options.isPurchase ? shops.ofOwner(userId) : undefined
    const placed = orders.place({
      kind: 0,
      channel: 1,
      ...options,
      buyer,
      lines,
      address,
      vouchers,
      stockUp: store && stockUp(goods, store.id),
      at,
    })
    if (typeof placed === 'string') throw new Error(`${wanted}: ${placed}`)
    if (state === toPay) return
    pay(placed, placed.channel, at + 2 * minute)
    for (const shop of placed.shops) {
      if (state !== toShip) proceed(placed, shop, state, at + 4 * hour)
      if (refund) wantBack(shop, refund)
      if (afterSale) dispute(placed, shop, afterSaleMoves[afterSale])
    }
  }

  function proceed(order: Order, shop: ShopOrder, state: OrderState, sent: number) {
    const arrived = Math.min(now - hour, sent + 3 * day)
    if (!order.pickUp) {
      const parcel = sendParcel(sent)
      travel(parcel, state === toReceive ? now : arrived)
      ship(shop, [parcel])
    }
    if (state === toReceive) return
    receive(shop, arrived)
    const comment = { stars: 5, text: '包装仔细，和图片一样，家里人都喜欢，会再来。' }
    const pictures = shop.lines.map((line) => line.sku.picture)
    if (state === evaluated) judge({ goods, comments }, order, shop, { ...comment, pictures })
  }

  function wantBack(shop: ShopOrder, reason: string) {
    askRefund(shop)
    const details = '和家里人买重了，麻烦商家处理一下，谢谢。'
    const pictures = shop.lines.map((line) => line.sku.picture).join(',')
    shop.refundWish = { reason, details, phone: shop.address.consigneePhone, pictures, at: now - hour }
  }

  /** The steps of a case are five hours apart. */
  function dispute(order: Order, shop: ShopOrder, moves: Move[]) {
    const about = { reason: '质量问题', details: '收到后发现有瑕疵，和描述不太一样，麻烦尽快处理。' }
    const pictures = shop.lines.map((line) => line.sku.picture)
    const appliedAt = now - (moves.length + 1) * 5 * hour
    const sale = afterSales.apply(
      { order, shop, lines: shop.lines, returns: shop.state !== toShip, ...about, pictures },
      appliedAt,
    )
    if (!sale) throw new Error(`${shop.serialNumber} has no after-sales service`)
    moves.forEach((move, index) => move(sale, appliedAt + (index + 1) * 5 * hour))
  }

  for (const { userId, bought } of registerFriends(users, addresses))
    for (const { goods, ago, count } of bought)
      order(userId, { goods: [[goods, count]], state: received, ago })
  for (const [userId, orderSeeds] of Object.entries(seeds))
    for (const seed of orderSeeds.toReversed()) order(userId, seed)
  return { orders, afterSales }
}
