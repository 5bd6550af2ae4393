/*
 * Plays the shops and couriers that move orders on, and lists the first twelve orders in a note.
 * An order consists of parts for each shop, and `move` tries its action on those parts.
 */
import { orderStates } from '../../src/common/orders/states'
import { timeText } from '../dates'
import { yuan } from '../money'
import {
  dueOf,
  receive,
  refund,
  refuseRefund,
  ship,
  stateTexts,
  type Order,
  type ShopOrder,
} from '../records/order'
import { moveParcel, sendParcel } from '../records/parcels'
import type { World } from '../records/world'
import { addNote, addSwitches } from './page'

/** What shops and couriers do with orders: with the given order, or with all that are waiting. */
const move = (label: string, apply: (shop: ShopOrder, order: Order) => boolean) => ({
  label,
  ask: '订单编号，不填为全部',
  run(world: World, number: string) {
    // The number may be that of the whole order, which selects all its shops' parts, or a serial
    // number or id of one part. The last filter performs the action, so it must follow the
    // selection. The message counts moved parts: one order with two shops can count as two.
    const moved = world.orders.all
      .flatMap((order) => order.shops.map((shop) => ({ order, shop })))
      .filter(({ order, shop }) => !number || [order.number, shop.serialNumber, shop.id].includes(number))
      .filter(({ order, shop }) => apply(shop, order))
    return `${label}：${moved.length}个订单`
  },
})

/** Refund requests without an after-sales case. */
const asksRefund = ({ state, older }: ShopOrder) =>
  older && (state === orderStates.refundAsked || state === orderStates.refunding)

// Conditions stand before the actions, so `ship` skips pick-up orders and `receive` is limited to
// them. For parcels, `map` moves all of them before `includes(true)` looks for a success; `some`
// would stop at the first one moved.
addSwitches('订单', [
  move('商家发货', (shop, order) => !order.pickUp && ship(shop, [sendParcel(Date.now())])),
  move('包裹到达下一站', ({ parcels }) => parcels.map((parcel) => moveParcel(parcel)).includes(true)),
  move('核销自提订单', (shop, order) => order.pickUp && receive(shop)),
  move('同意退款', (shop, order) => asksRefund(shop) && refund(order, shop)),
  move('驳回退款', (shop) => asksRefund(shop) && refuseRefund(shop)),
])

addNote(({ orders }) => ({
  title: '最近的订单',
  rows: orders.all
    .slice(0, 12)
    .map((order) => [
      order.number,
      order.buyer.nickname,
      `¥${yuan(dueOf(order))}`,
      order.cancelled ? '已取消' : order.shops.map(({ state }) => stateTexts[state]).join('、'),
      timeText(order.createdAt),
    ]),
}))
