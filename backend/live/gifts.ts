/*
 * Lists gifts, takes them from viewers and sells one of them as goods. Both ways of giving run
 * through `giving`, which checks the request and the room, lets its `pay` function charge the fire
 * power or the backpack, and then tells the room. Backpacks have no stored balance: the count is
 * summed from gifts held, gifts used and paid orders. An order for a gift is placed at the mall
 * and joins the backpack by itself once paid.
 */
import type { GiftOrder, Giving, LiveGift, OwnedGift } from '../../src/common/api/gifts'
import { roomStates } from '../../src/common/roomStates'
import { openPaths } from '../../src/common/api/openPaths'
import { accepts, count, id, oneOf, text, wrongField } from '../accepts'
import type { LiveAccount } from '../records/liveAccounts'
import { isInRefund, isUnpaid, receive, ship, type Order } from '../records/order'
import { recordsOf } from '../records/recordsOf'
import type { World } from '../records/world'
import {
  type Call,
  form,
  json,
  liveAccountOf,
  liveSignedIn,
  mall,
  ownAccount,
  ok,
  once,
  portal,
  refuse,
  signedIn,
} from '../servers'
import { giftById, giftNamed, gifts, type Gift } from './giftList'
import { sendFigures, sendGift } from './roomChannel'
import type { GivenGift, Room } from './records'
import { roomsOf } from './roomsOf'
import { withRoom } from './rooms'
import { topGifters } from './views'
import { firePowerOf } from './firePowerOf'
import { payGift } from './wallet'

/** Gifts in live rooms, paid with fire power or taken from the user's backpack. */

portal.post('/portal/api/gift/list', liveSignedIn, (c) => {
  // The gift sold for money shows the price and ids of these goods, which the app sends back when
  // it orders.
  const goods = goodsOf(c.var.world)
  return ok(
    c,
    gifts.map((gift): LiveGift => ({
      id: gift.id,
      giftName: gift.name,
      giftIco: gift.icon,
      giftAnimationIco: gift.animation,
      giftFirepower: gift.price,
      ...(gift.asGoods && {
        giftPrice: goods.skus[0]?.price,
        extGiftNo: goods.id,
        extGiftRepositoryId: goods.skus[0]?.id,
      }),
    })),
  )
})

/** Handles a request to give a gift. `pay` returns the response's data, or the reason why the payment is refused. */
const giving = (pay: (c: Call, room: Room, given: GivenGift) => object | string) =>
  withRoom((c, room, me) => {
    const { world } = c.var
    const { giftId, giftFirepower, ownerId } = form(c)
    const gift = giftById(giftId)
    if (!gift) return refuse(c, '礼物已下架')
    // The price sent must equal the current one in hundredths, so a page with an outdated list
    // cannot give at an old price. The owner must match the room for the same reason.
    const wrong = wrongField({
      giftFirepower: Number(giftFirepower) === gift.price,
      ownerId: ownerId === room.owner.id,
    })
    if (wrong) return refuse(c, wrong)
    if (room.status !== roomStates.live) return refuse(c, '直播未在进行中，无法打赏')
    if (!room.takesGifts) return refuse(c, '该直播间已关闭打赏功能')
    // Compares account objects, so both sides must come from the same world's records.
    if (room.owner === me) return refuse(c, '不能给自己送礼')
    const given = { gift, giver: me, quantity: 1, at: Date.now() }
    // Payment comes after every check, because nothing may refuse the gift once it is charged. A
    // string means refusal, and the room is then left as it was.
    const answer = pay(c, room, given)
    if (typeof answer === 'string') return refuse(c, answer)
    room.gifts.push(given)
    sendGift(world, room, given)
    // Sent after the gift is in the room's list, so that the figures can include it.
    sendFigures(world, room)
    return ok(c, answer)
  })

type Giver = Record<'userId' | 'userName' | 'userIco', string>
/**
 * Shared by both ways of giving. The quantity may only be 1, which matches the fixed quantity in
 * `giving`.
 */
const givingRules = {
  giftId: id,
  giftName: text,
  giftIco: text,
  giftAnimationIco: text,
  giftFirepower: count,
  quantity: oneOf(1),
  ownerId: id,
  ownerName: text,
  roomNo: id,
  roomName: text,
  sourceType: oneOf('app'),
  userId: id,
  userName: text,
  userIco: text,
}

portal.post(
  openPaths.live.giveGift,
  liveSignedIn,
  ownAccount('userId'),
  accepts<Giving & Giver & { ownerPhoto: string }>({ ...givingRules, ownerPhoto: text }),
  once,
  giving((c, room, given) => {
    const { world } = c.var
    const spent = payGift(world, room, given)
    // The balance is read after the payment and converted from hundredths, so the app can show it
    // directly.
    return typeof spent === 'string' ? spent : { firepowerBalance: firePowerOf(world, given.giver) / 100 }
  }),
)

portal.post(
  '/portal/api/rankings/getTopRankingList',
  liveSignedIn,
  accepts<{ ownerId: string; roomNo: string }>({ ownerId: id, roomNo: id }),
  withRoom((c, room) => ok(c, topGifters(room))),
)

/** Gifts in the users' backpacks. Some are sold as goods, and are available as soon as their order is paid. */
const backpacksOf = recordsOf(createBackpacks, ({ orders }) => {
  // Nothing is delivered for these orders, so they are shipped without parcels and received at
  // once. `receive` runs only if shipping was possible.
  for (const { order } of orders) for (const shop of order.shops) if (ship(shop, [])) receive(shop)
})
function createBackpacks(world: World) {
  // A list of changes and not of balances: a used gift adds a row with -1.
  const held: { owner: LiveAccount; gift: Gift; count: number }[] = []
  const orders: { order: Order; owner: LiveAccount; gift: Gift; count: number }[] = []
  const shopper = world.users.byId('1001')
  // Gives one user a first stock of five and one, if that user exists in this world.
  if (shopper) {
    const owner = world.liveAccounts.of(shopper)
    held.push({ owner, gift: giftNamed('玫瑰'), count: 5 }, { owner, gift: giftNamed('烟花'), count: 1 })
  }
  return {
    orders,
    countOf(owner: LiveAccount, gift: Gift) {
      // Unpaid orders don't count, nor do those with a refund under way in any shop, so a gift
      // disappears from the backpack while its money is being reclaimed.
      const bought = orders.filter(({ order }) => order.paidAt && !order.shops.some(isInRefund))
      // Five held, two used and one bought give 5 - 1 - 1 + 1 = 4.
      const rows = [...held, ...bought]
      return rows
        .filter((row) => row.owner === owner && row.gift === gift)
        .reduce((sum, { count }) => sum + count, 0)
    },
    // Checks nothing itself, so the caller must have made sure that the count is at least 1.
    take: (owner: LiveAccount, gift: Gift) => void held.push({ owner, gift, count: -1 }),
  }
}

/** Returns the goods as which the gift is sold. */
const goodsOf = ({ goods }: World) => goods.named('东北有机杂豆礼盒')!

portal.post(openPaths.live.listOwnedGifts, liveSignedIn, ownAccount('userId'), (c) => {
  const { world } = c.var
  const backpacks = backpacksOf(world)
  const me = liveAccountOf(c)
  // Keeps the order of the gift list and leaves out what the user doesn't have.
  const rows = gifts
    .map((gift) => ({ gift, quantity: backpacks.countOf(me, gift) }))
    .filter(({ quantity }) => quantity > 0)
  return ok(
    c,
    rows.map(({ gift, quantity }): OwnedGift => ({
      giftId: gift.id,
      giftName: gift.name,
      giftIco: gift.icon,
      giftAnimationIco: gift.animation,
      unitFirePower: gift.price,
      quantity,
    })),
  )
})

portal.post(
  openPaths.live.giveOwnedGift,
  liveSignedIn,
  ownAccount('userId'),
  accepts<Giving & Giver>(givingRules),
  once,
  giving((c, _room, { gift, giver }) => {
    const backpacks = backpacksOf(c.var.world)
    // The check and the taking happen without a pause between them, so two requests cannot both
    // use the last gift.
    if (backpacks.countOf(giver, gift) < 1) return '背包中没有该礼物'
    backpacks.take(giver, gift)
    // Counted again after the taking, so the app receives what is left.
    return { giftId: gift.id, giftNumber: backpacks.countOf(giver, gift) }
  }),
)

const orderFields = accepts<GiftOrder>({
  quantity: count,
  productId: id,
  repositoryId: id,
  anchorId: id,
  roomNumber: id,
})

mall.post(openPaths.orders.createGiftOrder, json, signedIn, orderFields, (c) => {
  const { world, user } = c.var
  const { productId, repositoryId, anchorId, roomNumber, ...sent } = form<GiftOrder>(c)
  const quantity = Number(sent.quantity)
  const key = c.req.header('idempotency-key')
  const placed = key ? world.orders.byKey(user, key) : undefined
  // A repeated request with the same key gets the number of the unpaid order back, and no second
  // order is placed.
  if (placed && isUnpaid(placed)) return ok(c, { order_num: placed.number })
  const room = roomsOf(world).byNo(roomNumber)
  const found = world.goods.bySku(repositoryId)
  // The request names goods and not a gift, so the gift is the first one in the list marked as
  // goods.
  const gift = gifts.find(({ asGoods }) => asGoods)
  // The SKU leads to its goods, and these must be the product named in the request.
  if (!room || !gift || !found || found.goods.id !== productId) return refuse(c, '礼物已下架')
  const wrong = wrongField({ anchorId: anchorId === room.owner.id })
  if (wrong) return refuse(c, wrong)
  const { goods, sku } = found
  // Takes the price from the SKU, so the request has no influence on what is charged.
  const order = world.orders.place({
    buyer: user,
    kind: 0,
    channel: 1,
    lines: [{ goods, sku, count: quantity, price: sku.price, from: sku }],
    // There is no delivery: the gift goes to the buyer's backpack.
    address: {
      consigneeName: user.nickname,
      consigneePhone: user.phone,
      province: '',
      city: '',
      county: '',
      detailed: '直播礼物，无需发货',
    },
    roomNo: room.no,
    key,
  })
  if (typeof order === 'string') return refuse(c, order)
  // Added while still unpaid. `countOf` skips the order until it has a payment time, so no further
  // step is needed after paying.
  backpacksOf(world).orders.push({ order, owner: world.liveAccounts.of(user), gift, count: quantity })
  return ok(c, { order_num: order.number })
})
