/*
 * Serves the mall's payment endpoints: which channels are offered, what a channel needs to start a
 * payment, and whether an order is known or paid. Endpoints that start a payment go through
 * `payable`, which finds the order and turns it away unless it is the user's own and unpaid. Most
 * then call `payBy`, which notes the channel on the order before the channel's data is built. The
 * order is settled later, by the callback registered with `addBills`, which finds it again through
 * the order number inside the handed data.
 */
import type {
  PayTypeEntry,
  PayTypeQuery,
  ShopChannelQuery,
  ShopPayChannel,
  UnifiedPayRequest,
} from '../../src/common/api/payment'
import { openPaths } from '../../src/common/api/openPaths'
import { accepts, id, oneOf, optional, wrongField } from '../accepts'
import { yuan } from '../money'
import { fundsChannel } from '../records/book'
import { dueOf, isQuickSale, isUnpaid, linesOf, paidFor, pay, type Order } from '../records/order'
import { type Call, form, json, mall, ok, okText, refuse, signedIn } from '../servers'
import {
  addBills,
  alipayOrder,
  bankPage,
  cashierOf,
  unionPayOrder,
  weChatBill,
  weChatOrder,
} from '../switches/payments'
import { storeOf } from './ordering'

/** Payments of orders. Each channel receives different data, which always contains the order number. */

addBills((world, handed) => {
  // Looks for the number inside the handed data instead of comparing the whole, so one lookup
  // serves channels with differently shaped data. The first match wins, which requires that no
  // order number is part of another.
  const order = world.orders.all.find(({ number }) => handed.includes(number))
  return (
    order && {
      title: `商城订单 ${order.number}`,
      amount: yuan(dueOf(order)),
      // Results other than `success` skip `pay` and return undefined, as a successful payment
      // does. A message is returned only if `pay` turns the order down, and `cancelled` then
      // selects the reason.
      settle: (result) =>
        result === 'success' && !pay(order) ? (order.cancelled ? '订单已取消' : '订单已支付') : undefined,
    }
  )
})

/**
 * Channels marked `forPurchases` are left out unless the request is for a purchase; the others
 * appear in both cases.
 */
const offered = (c: Call, forPurchases: boolean) =>
  c.var.world.payChannels.filter((channel) => forPurchases || !channel.forPurchases)

/** The configuration of a shop's channels, returned with each payment. */
const config = { paymentConfigId: '21', paymentConfigType: 3 }

const channelFields = accepts<ShopChannelQuery>({
  paymentScenario: oneOf(1, 2),
  shopId: optional(id),
  usageScenario: oneOf(1, 2),
})

mall.post('/api/mobile/payment/query/shop-channel', json, signedIn, channelFields, (c) => {
  const { usageScenario } = form<ShopChannelQuery>(c)
  // Scenario 1 also lists the purchase channels, so it needs a store. Scenario 2 passes without
  // one.
  const wrong = wrongField({ usageScenario: usageScenario === 2 || storeOf(c) })
  if (wrong) return refuse(c, wrong)
  // A channel without a limit is reported with 0. The id is the code behind a `c`, so 132 becomes
  // `c132`, which `codeOf` turns back into 132 when a payment is requested.
  return ok(
    c,
    offered(c, usageScenario === 1).map(({ code, name, limit = 0 }): ShopPayChannel => ({
      paymentChannelNo: code,
      paymentChannelId: `c${code}`,
      paymentChannelName: name,
      maxPaymentAmount: limit,
      ...config,
    })),
  )
})

const typeFields = accepts<PayTypeQuery>({ modeCode: oneOf(1, 2), payMode: oneOf(1) })

mall.post('/api/payType/list', json, signedIn, typeFields, (c) => {
  const { modeCode } = form<PayTypeQuery>(c)
  // `modeCode` has the role that `usageScenario` has above: 1 for purchases, 2 for everything
  // else.
  const wrong = wrongField({ modeCode: modeCode === 2 || storeOf(c) })
  if (wrong) return refuse(c, wrong)
  return ok(
    c,
    offered(c, modeCode === 1).map(({ code, name, limit = 0 }): PayTypeEntry => ({
      paymentChannel: code,
      payChannelId: `c${code}`,
      channelName: name,
      maxAmount: limit,
      channelCode: code,
    })),
  )
})

mall.post('/api/mobile/franchisee/wallet/balance/purchase', json, signedIn, (c) => {
  const { book, shops } = c.var.world
  const { supplierId = '' } = form(c)
  // A user without a shop is not refused here; `fundsFor` then gets undefined as the shop's id.
  const { platform, supplier } = book.fundsFor(shops.ofOwner(c.var.user.userId)?.id, supplierId)
  return okText(c, { platformWalletBalance: yuan(platform), supplierWalletBalance: yuan(supplier) })
})

/** Runs the handler for an unpaid order of the signed-in user. */
const payable = (number: (c: Call) => unknown, answer: (c: Call, order: Order) => Response) => (c: Call) => {
  const order = c.var.world.orders.byNumber(String(number(c)))
  // Covers a missing order too, since its buyer is undefined. Someone else's order gets the same
  // answer as one that does not exist. The comparison is by identity, so `buyer` must be the same
  // object as the signed-in user.
  if (order?.buyer !== c.var.user) return refuse(c, '订单不存在')
  if (!isUnpaid(order)) return refuse(c, order.cancelled ? '订单已取消' : '订单已支付，请勿重复支付')
  // Requests without a `channelId` pass: `String(undefined).slice(1)` is not numeric, and the
  // resulting NaN equals no channel.
  if (codeOf(form(c).channelId) === fundsChannel) return refuse(c, '货款余额仅支持下单时支付')
  return answer(c, order)
}

for (const path of [openPaths.payment.getWxPayKey, openPaths.payment.getWxPayKey2])
  mall.post(
    path,
    signedIn,
    accepts<{ orderId: string }>({ orderId: id }),
    payable(
      (c) => form(c).orderId,
      (c, order) => {
        // Each path accepts one sort of order: quick sales on `getWxPayKey2`, all others on
        // `getWxPayKey`. A mismatch is answered as if the order did not exist.
        if (isQuickSale(order) !== (path === openPaths.payment.getWxPayKey2)) return refuse(c, '订单不存在')
        payBy(order, 1)
        return ok(c, weChatOrder(order.number))
      },
    ),
  )

mall.post(
  openPaths.payment.getAliPayKey,
  signedIn,
  accepts<{ order_id: string }>({ order_id: id }),
  payable(
    (c) => form(c).order_id,
    (c, order) => {
      payBy(order, 2)
      return ok(c, { payString: alipayOrder(order.number) })
    },
  ),
)

/** Responses of `mobilePay` by channel. All other channels use a cashier's page. */
const handed: Record<number, (c: Call, order: Order) => string> = {
  // The empty string is a real answer. `??` in the pay handler keeps it, whereas removing this
  // entry would send channel 1 to the cashier's page.
  1: () => '',
  2: (_, { number }) => alipayOrder(number),
  117: (_, { number }) => alipayOrder(number),
  118: (_, { number }) => JSON.stringify({ metadata: { transFlwNo: unionPayOrder(number) } }),
  131: (_, { number }) => unionPayOrder(number),
  132: (c, order) => JSON.stringify({ mp_param: cashierOf(c, order.number) }),
  140: (_, { number }) => unionPayOrder(number),
}
/**
 * Drops the first character without checking which one it is.
 */
const codeOf = (channelId: unknown) => Number(String(channelId).slice(1))

/** Codes of channels when a part of the order is paid with vouchers. */
const withVouchers: Record<number, number> = { 1: 12, 2: 11, 117: 11 }
/**
 * Notes the channel on the order. With code 1 and vouchers worth 500, `500 && 12` gives 12;
 * without vouchers, `0 || 1` gives 1. Code 131 has no voucher variant and stays 131 either way.
 */
function payBy(order: Order, code: number) {
  const { lunvar, promotion } = paidFor(linesOf(order))
  order.channel = (lunvar + promotion && withVouchers[code]) || code
  // Returns the requested code, not the noted one, because callers choose the response by it and
  // `handed` has no entries for 11 and 12.
  return code
}

/** 1 a member's order, 2 a quick sale, 3 a store's purchase of what its salesperson has sold. */
function typeOf(order: Order) {
  // Tested first, so a quick sale is 2 whatever its other flags are. A purchase without a salesman
  // falls through to 1.
  if (isQuickSale(order)) return 2
  return order.isPurchase && order.salesman ? 3 : 1
}

mall.post(
  '/api/mobile/payment/pay',
  json,
  signedIn,
  accepts<UnifiedPayRequest>({
    channelId: id,
    code: oneOf(''),
    orderNumber: id,
    orderType: oneOf(1, 2, 3),
    paymentConfigId: oneOf(config.paymentConfigId),
    paymentConfigType: oneOf(config.paymentConfigType),
  }),
  payable(
    (c) => form(c).orderNumber,
    (c, order) => {
      const wrong = wrongField({ orderType: form<UnifiedPayRequest>(c).orderType === typeOf(order) })
      if (wrong) return refuse(c, wrong)
      const code = payBy(order, codeOf(form(c).channelId))
      return ok(c, handed[code]?.(c, order) ?? cashierOf(c, order.number))
    },
  ),
)

mall.post(
  '/api/common/store/createPayBill',
  json,
  signedIn,
  accepts<{ channelId: string; orderNo: string }>({ channelId: id, orderNo: id }),
  payable(
    (c) => form(c).orderNo,
    (c, order) => {
      const code = payBy(order, codeOf(form(c).channelId))
      // Unlike `mobilePay`, this service returns a bill for channel 1. Channel 2 has no case of
      // its own here and gets the cashier's page.
      if (code === 1) return ok(c, { response: weChatBill(order.number) })
      if (code === 117) return ok(c, { response: { payString: alipayOrder(order.number) } })
      return ok(c, { response: cashierOf(c, order.number) })
    },
  ),
)

/** The services of the mall know a new order only after a moment. */
const isKnown = (order: Order | undefined) => order !== undefined && Date.now() - order.createdAt > 800

mall.post(openPaths.orders.pollOrderCreated, signedIn, (c) => {
  const order = c.var.world.orders.byNumber(form(c).mainOrderNum)
  // `success` is true in both cases, so `code` alone tells the outcome: 500 for an order created
  // 500 ms ago, 200 once it is 801 ms old.
  return c.json({ code: isKnown(order) ? 200 : 500, success: true, data: null, message: '' })
})

/** The only channel whose payments this service is informed about, and only for orders in live rooms. */
const alipayLink = 132

mall.post(openPaths.payment.queryUnionPayOrderState, signedIn, (c) => {
  const order = c.var.world.orders.byNumber(form(c).orderId)
  if (order?.buyer !== c.var.user || !order.roomNo || !isKnown(order)) return refuse(c, '订单不存在')
  // 0 does not prove that the order is unpaid: an order paid through another channel gets it as
  // well.
  return ok(c, order.paidAt && order.channel === alipayLink ? 1 : 0)
})

mall.post(
  '/api/common/unionPay',
  signedIn,
  payable(
    (c) => form(c).orderId,
    (c, order) => ok(c, bankPage(cashierOf(c, order.number))),
  ),
)

/** Utility bills are paid elsewhere; this page only confirms the order. */
mall.post('/api/recharge/dailyPayCreateOrder', signedIn, (c) => {
  // The fields are those of the bill that the user has chosen elsewhere.
  c.var.unread.clear()
  return ok(c, {
    signa:
      '<!doctype html><meta charset="utf-8"><p style="padding:48px 24px">银联生活缴费（模拟）：订单已创建。',
  })
})
