/*
 * Fills the records with quick sales at different stages by replaying each seed step by step. The
 * buyers' sales are placed and paid, then the salesperson's store buys them from the maker, and
 * the purchase's progress is carried over to the sales. Each step builds on the state left by the
 * one before, and a seed stops at the step it names.
 */
import { day, hour, minute } from '../dates'
import type { createAddresses } from './addresses'
import type { createCatalogue } from './catalogue'
import { returnStock } from './catalogue/stock'
import { cancel, pay, receive, ship } from './order'
import type { createOrders } from './orders'
import { sendParcel, travel } from './parcels'
import { createQuickSales, onlyLine } from './quickSales'
import type { createUsers, User } from './users'

/** Steps of a quick sale, in order. */
const steps = ['ordered', 'paid', 'asked', 'bought', 'sent', 'arrived', 'received'] as const

interface Seed {
  goods: string
  specification?: number
  /** Buyers with their quantities. */
  buyers: Record<string, number>
  ago: number
  /**
   * Last step that the sale reaches. With 'rejected', the store's purchase is cancelled after it
   * was asked for, so the sales count as waiting again.
   */
  until: (typeof steps)[number] | 'rejected'
}

/** The promoter's sales, newest first: every state that buyers, the promoter and the store can see. */
const seeds: Seed[] = [
  { goods: '椴树雪蜜', buyers: { 林小满: 2 }, ago: 40 * minute, until: 'ordered' },
  { goods: '贺兰山东麓干红', buyers: { 林小满: 1, 唐果: 2 }, ago: 3 * hour, until: 'paid' },
  { goods: '直供乳胶枕', buyers: { 林小满: 2, 秦川: 4, 周大山: 2 }, ago: 7 * hour, until: 'paid' },
  { goods: '直供铸铁锅', buyers: { 周大山: 6 }, ago: 9 * hour, until: 'paid' },
  { goods: '和田灰枣夹核桃', buyers: { 周大山: 1 }, ago: 26 * hour, until: 'rejected' },
  { goods: '椴树雪蜜', buyers: { 林小满: 3 }, ago: day, until: 'asked' },
  {
    goods: '直供铸铁锅',
    specification: 1,
    buyers: { 林小满: 1, 秦川: 2 },
    ago: 30 * hour,
    until: 'asked',
  },
  { goods: '和田灰枣夹核桃', specification: 1, buyers: { 林小满: 4 }, ago: 2 * day, until: 'bought' },
  {
    goods: '羊绒开衫',
    specification: 1,
    buyers: { 林小满: 1, 唐果: 1, 周大山: 4 },
    ago: 4 * day,
    until: 'sent',
  },
  { goods: '椴树雪蜜', specification: 1, buyers: { 林小满: 1 }, ago: 5 * day, until: 'sent' },
  { goods: '贺兰山东麓干红', buyers: { 林小满: 2, 周大山: 4 }, ago: 8 * day, until: 'arrived' },
  { goods: '椴树雪蜜', buyers: { 林小满: 2 }, ago: 24 * day, until: 'received' },
]

type Records = ReturnType<typeof createCatalogue> & {
  orders: ReturnType<typeof createOrders>
  users: ReturnType<typeof createUsers>
  addresses: ReturnType<typeof createAddresses>
}

/** Creates the quick sales with the same functions as new ones. */
export function quickSaleSeeds({ addresses, ...records }: Records) {
  const { users } = records
  const quickSales = createQuickSales(records)
  const now = Date.now()
  const before = records.orders.all.length

  const named = (name: string) => users.all.find(({ nickname }) => nickname === name)!
  const homeOf = ({ userId }: User) => addresses.homeOf(userId)!
  const salesman = named('陈启明')

  // Oldest first, because new orders and purchases go to the front of their lists. It also keeps
  // later pick-up sales of the same specification out of an earlier purchase.
  for (const { goods: name, specification = 0, buyers, ago, until } of seeds.toReversed()) {
    const at = now - ago
    // A rejected seed counts up to 'asked', index 2, so its purchase is created but neither paid
    // nor sent.
    const has = (step: (typeof steps)[number]) =>
      steps.indexOf(step) <= (until === 'rejected' ? 2 : steps.indexOf(until))
    const sku = quickSales.goodsNamed(name)!.skus[specification]!

    const sales = Object.entries(buyers).map(([who, count], index) => {
      // Restores the stock that a seeded sale takes.
      returnStock([{ from: sku, count }])
      const buyer = named(who)
      const sale = quickSales.sell(buyer, salesman, sku.id, count, homeOf(buyer), at + index * minute)
      if (typeof sale === 'string') throw new Error(`${name}: ${sale}`)
      if (has('paid')) pay(sale, 1, at + (index + 2) * minute)
      return sale
    })
    if (!has('asked')) continue

    // Pick-up sales of one specification form one group, while a sale that is sent to its buyer
    // waits alone.
    const waiting = quickSales.waitingFor(salesman).find((each) => each.sales.includes(sales[0]!))!
    const purchase = quickSales.stockUp(salesman, waiting, homeOf(salesman), at + hour)
    if (typeof purchase === 'string') throw new Error(`${name}: ${purchase}`)
    const { order, made } = purchase
    if (until === 'rejected') cancel(order)
    if (has('bought')) pay(order, 1, at + 2 * hour)
    if (has('sent')) {
      // Seven messages 12 hours apart end 72 hours after the first, so 81 hours after the sale:
      // before the receipt at 4 days, and already past for a sale of that age.
      const parcel = sendParcel(at + 9 * hour)
      travel(parcel)
      ship(made, [parcel])
    }
    if (has('arrived')) receive(made, at + 4 * day)
    // Must precede the buyers' receipt: it moves sales on to toReceive and gives those without
    // pick-up the maker's parcels.
    quickSales.follow()
    if (until === 'received') for (const sale of sales) receive(onlyLine(sale).shop, at + 5 * day)
  }
  // Moves these orders to the end: the list is sorted newest first, and these are older than most.
  const { all } = records.orders
  // The first all.length - before entries are the ones added here, purchases included, and they
  // keep their order.
  all.push(...all.splice(0, all.length - before))
  return quickSales
}
