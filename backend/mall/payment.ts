import type { PayTypeEntry, ShopPayChannel } from '../../src/common/api/payment'
import { openPaths } from '../../src/common/api/openPaths'
import { yuan } from '../money'
import { fundsChannel } from '../records/book'
import { dueOf, isUnpaid, linesOf, paidFor, pay, type Order } from '../records/order'
import { form, mall, ok, okText, refuse, signedIn, type Call } from '../servers'
import { addBills, alipayOrder, bankPage, cashierOf, weChatOrder } from '../switches/payments'

/** Payments of orders. Each channel receives different data, which always contains the order number. */

addBills((world, handed) => {
  const order = world.orders.all.find(({ number }) => handed.includes(number))
  return (
    order && {
      title: `商城订单 ${order.number}`,
      amount: yuan(dueOf(order)),
      settle: (result) =>
        result === 'success' && !pay(order) ? (order.cancelled ? '订单已取消' : '订单已支付') : undefined,
    }
  )
})

const offered = (c: Call, forPurchases: boolean) =>
  c.var.world.payChannels.filter((channel) => forPurchases || !channel.forPurchases)

mall.post('/api/mobile/payment/query/shop-channel', signedIn, (c) => {
  const { usageScenario } = form<{ usageScenario: number }>(c)
  return ok(
    c,
    offered(c, usageScenario === 1).map(({ code, name, limit = 0 }): ShopPayChannel => ({
      paymentChannelNo: code,
      paymentChannelId: `c${code}`,
      paymentChannelName: name,
      maxPaymentAmount: limit,
      paymentConfigId: '1',
      paymentConfigType: 1,
    })),
  )
})

mall.post('/api/payType/list', signedIn, (c) => {
  const { modeCode } = form<{ modeCode: number }>(c)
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

mall.post('/api/mobile/franchisee/wallet/balance/purchase', signedIn, (c) => {
  const { book, shops } = c.var.world
  const { supplierId = '' } = form(c)
  const { platform, supplier } = book.fundsFor(shops.ofOwner(c.var.user.userId)?.id, supplierId)
  return okText(c, { platformWalletBalance: yuan(platform), supplierWalletBalance: yuan(supplier) })
})

/** Runs the handler for an unpaid order of the signed-in user. */
const payable = (number: (c: Call) => unknown, answer: (c: Call, order: Order) => Response) => (c: Call) => {
  const order = c.var.world.orders.byNumber(String(number(c)))
  if (order?.buyer !== c.var.user) return refuse(c, '订单不存在')
  if (!isUnpaid(order)) return refuse(c, order.cancelled ? '订单已取消' : '订单已支付，请勿重复支付')
  if (codeOf(form(c).channelId) === fundsChannel) return refuse(c, '货款余额仅支持下单时支付')
  return answer(c, order)
}

for (const path of [openPaths.payment.getWxPayKey, openPaths.payment.getWxPayKey2])
  mall.post(
    path,
    signedIn,
    payable(
      (c) => form(c).orderId,
      (c, order) => {
        payBy(order, 1)
        return ok(c, weChatOrder(order.number))
      },
    ),
  )

mall.post(
  openPaths.payment.getAliPayKey,
  signedIn,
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
  1: () => '',
  2: (_, { number }) => alipayOrder(number),
  117: (_, { number }) => alipayOrder(number),
  118: (_, order) => JSON.stringify({ metadata: { transFlwNo: `TN${order.number}` } }),
  131: (_, order) => `TN${order.number}`,
  132: (c, order) => JSON.stringify({ mp_param: cashierOf(c, order.number) }),
  140: (_, order) => `TN${order.number}`,
}
const codeOf = (channelId: unknown) => Number(String(channelId).slice(1))

/** Codes of channels when a part of the order is paid with vouchers. */
const withVouchers: Record<number, number> = { 1: 12, 2: 11, 117: 11 }
function payBy(order: Order, code: number) {
  const { lunvar, promotion } = paidFor(linesOf(order))
  order.channel = (lunvar + promotion && withVouchers[code]) || code
  return code
}

mall.post(
  '/api/mobile/payment/pay',
  signedIn,
  payable(
    (c) => form(c).orderNumber,
    (c, order) => {
      const code = payBy(order, codeOf(form(c).channelId))
      return ok(c, handed[code]?.(c, order) ?? cashierOf(c, order.number))
    },
  ),
)

mall.post(
  '/api/common/store/createPayBill',
  signedIn,
  payable(
    (c) => form(c).orderNo,
    (c, order) => {
      const code = payBy(order, codeOf(form(c).channelId))
      const { noncestr: nonceStr, timestamp: timeStamp, sign: paySign, ...rest } = weChatOrder(order.number)
      if (code === 1) return ok(c, { response: { ...rest, nonceStr, timeStamp, paySign } })
      if (code === 117) return ok(c, { response: { payString: alipayOrder(order.number) } })
      return ok(c, { response: cashierOf(c, order.number) })
    },
  ),
)

/** The services of the mall know a new order only after a moment. */
const isKnown = (order: Order | undefined) => order !== undefined && Date.now() - order.createdAt > 800

mall.post(openPaths.orders.pollOrderCreated, signedIn, (c) => {
  const order = c.var.world.orders.byNumber(form(c).mainOrderNum)
  return c.json({ code: isKnown(order) ? 200 : 500, success: true, data: null, message: '' })
})

/** The only channel whose payments this service is informed about, and only for orders in live rooms. */
const alipayLink = 132

mall.post(openPaths.payment.queryUnionPayOrderState, signedIn, (c) => {
  const order = c.var.world.orders.byNumber(form(c).orderId)
  if (order?.buyer !== c.var.user || !order.roomNo || !isKnown(order)) return refuse(c, '订单不存在')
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
mall.post('/api/recharge/dailyPayCreateOrder', signedIn, (c) =>
  ok(c, {
    signa:
      '<!doctype html><meta charset="utf-8"><p style="padding:48px 24px">银联生活缴费（模拟）：订单已创建。',
  }),
)
