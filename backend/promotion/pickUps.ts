/*
 * Moves stored units from the market to the owner's home. A request for whole boxes creates a
 * pick-up in state 1, the switches at the end ship it as state 2, and confirming receipt, handled
 * with the orders, makes it state 3. Until shipment the owner may change the address or ask to
 * cancel, and another switch approves or refuses such requests. The pick-up's state and its
 * cancellation's state are separate, and codeOf joins them into the code the client sees.
 */
import type {
  NewPickup,
  PickupCancellation,
  PickupCancelReason,
  PickupDetail,
  PickupGoodsItem,
  PickupRecord,
} from '../../src/common/api/promotionPickUps'
import { accepts, count, id, oneOf, phone, text, unused } from '../accepts'
import { timeText } from '../dates'
import { yuan } from '../money'
import type { World } from '../records/world'
import { form, listPage, ok, promotion, refuse, type Call } from '../servers'
import { addSwitches } from '../switches/page'
import type { Account } from './accounts'
import { open, own } from './calls'
import { nameOf, pictureOf } from './enterprises'
import { marketOf } from './marketOf'
import { secretNumber } from './secretNumber'
import type { PickUp } from './records'

/** Units that owners have ordered from the market's store to their home. */

own('/api/product/queryProductByUserId', (c, owner) => {
  const market = marketOf(c.var.world)
  // Goods of which the owner has neither bought nor given units are dropped by the empty array.
  // The two kinds are reported separately: possessNumber holds the given units alone, not the
  // total.
  const rows = market.goods.flatMap((goods): PickupGoodsItem[] => {
    const { bought, given } = market.stockOf(owner, goods)
    if (!bought && !given) return []
    return [
      {
        productId: goods.id,
        productName: nameOf(goods),
        image_url: pictureOf(goods),
        shopName: goods.enterprise.shop.name,
        price: yuan(goods.price),
        possessNumber: given,
        cansellNumber: bought,
        boxNum: goods.boxNum,
        spec_text: goods.unit,
        specText: goods.unit,
      },
    ]
  })
  return ok(c, rows)
})

// The field rules are registered separately and must stand before the route, since handlers run in
// the order of registration.
promotion.use(
  '/api/common/wexaaddress/takeGoodsNew',
  accepts<NewPickup & { userId: string }>({
    userId: id,
    pickNum: count,
    productId: id,
    takeGoodsType: oneOf(0),
    userName: text,
    phone,
    province: text,
    city: text,
    county: text,
    detailAdd: text,
    userAddressId: id,
  }),
)
open('/api/common/wexaaddress/takeGoodsNew', (c, owner) => {
  const market = marketOf(c.var.world)
  const { productId, pickNum, userAddressId } = form<NewPickup>(c)
  const goods = market.goods.find(({ id }) => id === productId)
  // Searched among the owner's own addresses, so the id of another user's address is refused as
  // missing.
  const address = market.accounts.addresses.find(owner.id, String(userAddressId))
  const units = Number(pickNum)
  if (!goods) return refuse(c, '商品不存在')
  if (!address) return refuse(c, '收货地址不存在，请重新选择')
  // Only whole boxes can be picked up. With 6 units to a box, 12 leaves no remainder and passes,
  // while 15 leaves 3 and is refused.
  if (units % goods.boxNum) return refuse(c, `请输入${goods.boxNum}的倍数`)
  const { bought, given } = market.stockOf(owner, goods)
  // Bought and given units count together: 5 bought and 7 given are enough for a pick-up of 12.
  if (units > bought + given) return refuse(c, '商品数量不足，暂不可提货')
  const { number, at } = market.takeOut({ owner, goods, count: units, address })
  return ok(c, { serialNumber: number, createTime: timeText(at) }, '提货申请成功')
})

/** Code 7 marks a pick-up whose cancellation was requested, until it is shipped. */
const codeOf = ({ state, cancellation }: PickUp) => (state === 1 && cancellation ? 7 : state)

/**
 * Tabs compare the stored state, not code 7, so a pick-up with an open request stays under state
 * 1. One whose cancellation was approved appears only in the list without a tab.
 */
const isIn = (types: unknown, pickUp: PickUp) =>
  !types || (Number(types) === pickUp.state && pickUp.cancellation?.state !== 2)

own('/api/order/queryDeliveryList', (c, owner) => {
  const { types, pageNum, pageSize } = form(c)
  const rows = marketOf(c.var.world)
    .pickUps.filter((each) => each.owner === owner && isIn(types, each))
    .sort((a, b) => b.at - a.at)
  const page = listPage(rows, pageNum, pageSize)
  const list = page.list.map((pickUp): PickupRecord => ({
    serialNumber: pickUp.number,
    addId: pickUp.id,
    shop_name: pickUp.goods.enterprise.shop.name,
    productName: nameOf(pickUp.goods),
    imageUrl: pictureOf(pickUp.goods),
    delistingNumber: pickUp.count,
    take_create_time: timeText(pickUp.at),
    logisticsStatus: codeOf(pickUp),
    check_state: pickUp.cancellation?.state,
  }))
  // The client gets the number of pages as its last page.
  return ok(c, { list, navigateLastPage: page.pages })
})

/** A pick-up has different ids for different requests. */
const [ofLog, ofCancellation] = ['L', 'Q']
/**
 * Limits each lookup to the signed-in owner, so another owner's pick-up is reported as not found.
 * Callers compare the prefixed ids: pick-up 12 is Q12 for cancelling and L12 for changing the
 * address.
 */
const pickUpsOf = (c: Call, owner: Account) =>
  marketOf(c.var.world).pickUps.filter((each) => each.owner === owner)

own('/api/wexaaddress/viewDeliveryDetail', (c, owner) => {
  const pickUp = pickUpsOf(c, owner).find(({ number }) => number === form(c).serialNumber)
  if (!pickUp) return refuse(c, '提货记录不存在')
  const { id, number, goods, count, given, at, address, cancellation } = pickUp
  // The client receives an array with this single record. Order status 2 means that all units were
  // given, and 1 that at least one was bought. The cancellation's fields are added only if there
  // is one, because spreading undefined adds nothing.
  return ok(c, [
    {
      id: ofCancellation + id,
      good_log_id: ofLog + id,
      deliveryId: id,
      serial_number: number,
      create_time: timeText(at),
      delivery_time: timeText(pickUp.sentAt),
      confirm_time: timeText(pickUp.receivedAt),
      logistics_status: codeOf(pickUp),
      check_state: cancellation?.state,
      order_status: given === count ? 2 : 1,
      shop_name: goods.enterprise.shop.name,
      product_id: goods.id,
      product_name: nameOf(goods),
      image_url: pictureOf(goods),
      delisting_number: count,
      unit_price: yuan(goods.price),
      total_amount: yuan(goods.price * count),
      logistics_type: pickUp.waybill && '圆通速递',
      logistics_num: pickUp.waybill,
      user_address_id: address.id,
      user_name: address.name,
      phone: address.phone,
      province: address.province,
      city: address.city,
      county: address.county,
      detail_add: address.detailed,
      ...(cancellation && {
        createTime: timeText(cancellation.at),
        deliveryNum: cancellation.number,
        reason: cancellation.reason,
        checkState: cancellation.state,
        check_time: timeText(cancellation.decidedAt),
        refuse_reason: cancellation.refusal,
      }),
    } satisfies PickupDetail,
  ])
})

promotion.post('/api/common/pickGood/addressUpdate', (c) => {
  const { addressId, orderId } = form(c)
  const { pickUps, accounts } = marketOf(c.var.world)
  const pickUp = pickUps.find(({ id }) => ofLog + id === orderId)
  // No account is passed to this handler, so the address is looked up under the pick-up's owner.
  // An unknown pick-up and an unknown address share one refusal.
  const address = pickUp && accounts.addresses.find(pickUp.owner.id, String(addressId))
  if (!pickUp || !address) return refuse(c, '收货地址不存在，请重新选择')
  // Code 1 means unshipped and without any cancellation. A refused or withdrawn request still
  // gives code 7 and so blocks the change as well.
  if (codeOf(pickUp) !== 1) return refuse(c, '当前状态无法修改收货地址')
  // A copy, so that replacing fields of the saved address later does not alter where this pick-up
  // goes.
  pickUp.address = { ...address }
  return ok(c, null, '修改收货地址成功')
})

/**
 * Ids are positions from 1 to 5, so a new reason belongs at the end if existing ids are to keep
 * their meaning.
 */
const reasons = ['不想要了', '数量选错了', '收货地址填错了', '想改为发布销售', '其他原因'].map(
  (name, place): PickupCancelReason => ({ id: String(place + 1), name }),
)
promotion.post('/api/common/sysConfig/appRefundOrderReason', (c) => ok(c, reasons))

const cancellationFields = accepts<PickupCancellation & { userId: string }>({
  userId: id,
  goodLogId: id,
  id,
  pickNum: count,
  productId: id,
  reason: text,
  reasonId: id,
  takeGoodsType: oneOf(0),
})
own('/api/wexaaddress/cancelGoods', cancellationFields, (c, owner) => {
  const { id: wanted, reasonId } = form(c)
  const pickUp = pickUpsOf(c, owner).find(({ id }) => ofCancellation + id === wanted)
  const reason = reasons.find(({ id }) => id === String(reasonId))
  if (!pickUp) return refuse(c, '提货记录不存在')
  if (!reason) return refuse(c, '请选择取消提货原因')
  // Already requested, perhaps by the same tap.
  if (pickUp.cancellation?.state === 1) return ok(c, null, '提交成功，请等待审核')
  // A pick-up can have one cancellation request at most: after a refusal or a withdrawal the code
  // is still 7, and a new request ends here.
  if (codeOf(pickUp) !== 1) return refuse(c, '当前状态无法取消提货')
  const number = `QX${secretNumber()}`
  // The state is 1 while the request is open, 2 once approved, 3 once refused and 4 once
  // withdrawn. The reason is stored by name, not by id.
  pickUp.cancellation = { number, at: Date.now(), reason: reason.name, state: 1 }
  return ok(c, null, '提交成功，请等待审核')
})

own('/api/wexaaddress/recallApply', unused({ goodLogId: id }), (c, owner) => {
  const cancellation = pickUpsOf(c, owner).find(({ id }) => ofCancellation + id === form(c).id)?.cancellation
  if (!cancellation) return refuse(c, '取消提货申请不存在')
  // A decision is final. Withdrawing again after a withdrawal just succeeds once more.
  if (cancellation.state === 2 || cancellation.state === 3) return refuse(c, '申请已审核，无法撤回')
  cancellation.state = 4
  return ok(c, null, '撤回成功')
})

/** Ships all pick-ups without an open or approved cancellation. */
function send(world: World) {
  // A pick-up without a cancellation counts as 0 and is shipped. So are those whose request was
  // refused or withdrawn, states 3 and 4.
  const ready = marketOf(world).pickUps.filter(
    ({ state, cancellation }) => state === 1 && ![1, 2].includes(cancellation?.state ?? 0),
  )
  // The waybill is built from the pick-up's id: 12 gives YT770112.
  for (const pickUp of ready)
    Object.assign(pickUp, { state: 2, sentAt: Date.now(), waybill: `YT7701${pickUp.id}` })
  return `发出${ready.length}笔`
}

/**
 * Builds the switch for either decision. A usual reason makes the switch ask for one and serves as
 * the refusal when none is entered.
 */
const decide = (label: string, state: 2 | 3, usual = '') => ({
  label,
  ask: usual && '原因',
  run(world: World, refusal: string) {
    // One run decides all open requests together. The pick-up's own state stays 1: after an
    // approval send passes it over, and after a refusal the next shipment includes it.
    const pending = marketOf(world).pickUps.filter(({ cancellation }) => cancellation?.state === 1)
    for (const { cancellation } of pending)
      Object.assign(cancellation!, { state, decidedAt: Date.now(), refusal: refusal || usual })
    return `${label}：${pending.length}笔`
  },
})

addSwitches('推广市场', [
  { label: '发出推广市场的提货', run: send },
  decide('同意取消提货', 2),
  decide('驳回取消提货', 3, '商品已打包，无法取消'),
])
