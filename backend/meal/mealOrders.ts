import { createHash } from 'node:crypto'
import type {
  MealBuyState,
  MealCoupons,
  MealPoints,
  NewMealOrder,
  NewMealPayment,
  UnifiedPayment,
} from '../../src/common/api/mealOrders'
import { couponsNeeded } from '../../src/common/meals/coupons'
import { accepts, count, id, matches, money, oneOf, optional, text, unused, wrongField } from '../accepts'
import { fenOf, yuan, yuanNumber } from '../money'
import { form, meal, mealSignedIn, ok, once, recordsPage, refuse, type Call } from '../servers'
import { addBills, alipayOrder, cashierOf, weChatBill } from '../switches/payments'
import { countOf, orderView } from './orderView'
import { mealsOf } from './mealsOf'
import { channels, pointRate, pointsFor, type MealChannel, type MealOrder, type MealWallet } from './records'
import { restaurantOf, type Restaurant } from './restaurants'

/** Restaurant orders and their payment. */

/** One of the user's own orders. */
function own(c: Call, number: unknown) {
  const order = mealsOf(c.var.world).orders.find((each) => each.number === String(number))
  return order?.user === c.var.user ? order : undefined
}

type Units = Pick<NewMealOrder, 'bonusPoints' | 'consumeCouponNum' | 'couponMealInflatedValue'>
const units = {
  bonusPoints: optional(count),
  consumeCouponNum: optional(count),
  couponMealInflatedValue: optional(money),
}

/** Whether the request names the points or coupons that the channel spends on this amount. */
function hasUnits(
  sent: Units,
  channel: MealChannel | undefined,
  amount: number,
  { couponPrice }: Restaurant,
) {
  if (channel === 5) return Number(sent.bonusPoints) === pointsFor(amount)
  if (channel !== 8) return true
  const needed = couponsNeeded(yuanNumber(amount), yuanNumber(couponPrice))
  return Number(sent.consumeCouponNum) === needed && fenOf(sent.couponMealInflatedValue) === couponPrice
}

const orderFields = accepts<NewMealOrder & { userAvatar: string }>({
  shopId: id,
  shopName: text,
  buyOrderState: oneOf('TO_BUY_ORDER', 'RECHARGE_ORDER', 'BUY_COUPON_ORDER'),
  productId: optional(id),
  productName: optional(text),
  price: optional(money),
  orderAmount: money,
  amount: money,
  userAvatar: text,
  payChannel: optional(id),
  ...units,
})

meal.post('/createBuyOrder/1', mealSignedIn, orderFields, once, (c) => {
  const { shopId, buyOrderState: kind, orderAmount, payChannel, ...sent } = form<NewMealOrder>(c)
  const restaurant = restaurantOf(shopId)
  const amount = fenOf(orderAmount)
  if (!restaurant || !kind) return refuse(c, '店铺不存在')
  if (!(amount > 0 && amount < 100_000_000)) return refuse(c, '订单金额有误')
  if (kind !== 'TO_BUY_ORDER' && amount % 100) return refuse(c, '请输入整数金额')
  if (kind === 'BUY_COUPON_ORDER' && !restaurant.couponPrice) return refuse(c, '店铺暂无餐券')
  if (kind === 'BUY_COUPON_ORDER' && amount < restaurant.couponPrice)
    return refuse(c, '购买金额不能小于餐券面值')
  const channel = offered['1']!.find((code) => channels[code].key === payChannel)
  const wrong = wrongField({
    payChannel: (kind === 'TO_BUY_ORDER') === (channel !== undefined),
    amount: fenOf(sent.amount) === (channel === 5 || channel === 8 ? 0 : amount),
    price: sent.price === undefined || fenOf(sent.price) === restaurant.couponPrice,
  })
  if (wrong) return refuse(c, wrong)
  if (!hasUnits(sent, channel, amount, restaurant)) return refuse(c, '抵扣数量有误，请重新支付')
  const order = mealsOf(c.var.world).order({ kind, user: c.var.user, restaurant, amount, channel })
  return ok(c, order.number)
})

/** Payment channels for each kind of order. */
const offered: Record<string, MealChannel[]> = { 1: [1, 2, 3, 8, 5, 6], 2: [1, 2, 3], 3: [1, 2, 3, 4, 7] }
const kinds: Record<MealBuyState, string> = { TO_BUY_ORDER: '1', RECHARGE_ORDER: '2', BUY_COUPON_ORDER: '3' }

const typeFields = accepts<{ type: string }>({ type: oneOf(1, 2, 3) })

meal.post('/queryPayChannel/1', mealSignedIn, typeFields, (c) =>
  ok(
    c,
    (offered[String(form(c).type)] ?? []).map((code) => ({ code, name: channels[code].name })),
  ),
)

const balance = (wallet: MealWallet) => (c: Call) => {
  const restaurant = restaurantOf(form(c).shopId)
  return restaurant ? yuanNumber(mealsOf(c.var.world).balance(c.var.user, restaurant, wallet)) : 0
}
const stored = balance('mealStored')
const income = balance('mealIncome')
const points = balance('mealPoints')
meal.post('/queryUserBalance/1', mealSignedIn, (c) => ok(c, stored(c)))
meal.post('/queryPaymentBalance/1', mealSignedIn, (c) => ok(c, income(c)))
meal.post('/queryUserPoints/1', mealSignedIn, (c) =>
  ok(c, { platformCfgId: '1', points: points(c), mealVouchersCashRate: pointRate } satisfies MealPoints),
)
meal.post('/queryUserVoucher/1', mealSignedIn, (c) => {
  const restaurant = restaurantOf(form(c).shopId)
  if (!restaurant) return refuse(c, '店铺不存在')
  return ok(c, {
    platformCfgId: '1',
    mealCouponPrice: yuanNumber(restaurant.couponPrice),
    mealCouponNum: countOf(mealsOf(c.var.world).heldBy(c.var.user, restaurant)),
  } satisfies MealCoupons)
})

/**
 * Runs the handler for an unpaid order of the user. Orders that cannot be paid return a code on which the app leaves
 * the page.
 */
function payable(c: Call, number: unknown, channel: unknown, answer: (order: MealOrder) => Response) {
  const order = own(c, number)
  if (!order) return refuse(c, '订单不存在')
  if (order.paidAt) return refuse(c, '订单已支付，请勿重复支付', 40314)
  if (order.cancelledAt || order.expiresAt <= Date.now())
    return refuse(c, '订单已超时取消，请重新下单', 40313)
  if (!offered[kinds[order.kind]]?.includes(Number(channel) as MealChannel))
    return refuse(c, '暂不支持该支付方式')
  return answer(order)
}

const paymentFields = accepts<NewMealPayment>({
  amount: money,
  orderType: oneOf(1, 2, 3),
  typeOrderNo: id,
  payChannel: count,
})

meal.post('/cretePayOrder/1', mealSignedIn, paymentFields, (c) => {
  const { typeOrderNo, payChannel, orderType, amount } = form(c)
  return payable(c, typeOrderNo, payChannel, (order) => {
    const wrong = wrongField({
      orderType: orderType === kinds[order.kind],
      amount: fenOf(amount) === order.amount,
    })
    if (wrong) return refuse(c, wrong)
    const channel = Number(payChannel) as MealChannel
    if (channel > 3) return refuse(c, '暂不支持该支付方式')
    const { payments, next } = mealsOf(c.var.world)
    const orderNo = next('MP')
    payments.set(orderNo, { order, channel, state: 1 })
    return ok(c, { orderNo })
  })
})

/** What each payment service receives. All of them contain the payment's number. */
meal.post('/placeAnPayOrder/1', mealSignedIn, (c) => {
  const { orderNo = '' } = form(c)
  const payment = mealsOf(c.var.world).payments.get(orderNo)
  if (payment?.order.user !== c.var.user) return refuse(c, '支付单不存在')
  if (payment.channel === 2) return ok(c, { prepayid: alipayOrder(orderNo) })
  if (payment.channel === 3) return ok(c, { prepayid: JSON.stringify({ payData: cashierOf(c, orderNo) }) })
  return ok(c, weChatBill(orderNo))
})

meal.post('/queryPayOrderInfo/1', mealSignedIn, (c) => {
  const payment = mealsOf(c.var.world).payments.get(form(c).orderNo ?? '')
  if (payment?.order.user !== c.var.user) return refuse(c, '支付单不存在')
  return ok(c, { payState: payment.state })
})

addBills((world, handed) => {
  const meals = mealsOf(world)
  const [number] = /MP\d+/.exec(handed) ?? []
  const payment = meals.payments.get(number ?? '')
  if (!payment) return undefined
  const { order, channel } = payment
  return {
    title: `${order.restaurant.name} ${order.number}`,
    amount: yuan(order.amount),
    settle(result, at) {
      const refused = result === 'success' ? meals.pay(order, channel, at) : undefined
      if (result === 'success' && !refused) payment.state = 2
      if (result === 'failed') payment.state = 3
      return refused
    },
  }
})

const md5 = (text: string) => createHash('md5').update(text).digest('hex')

const balanceFields = accepts<UnifiedPayment>({
  orderNo: id,
  payChannel: count,
  payPwd: optional(matches(/^[0-9a-f]{32}$/)),
  platformCfgId: optional(oneOf(1)),
  ...units,
})

/** Pays from the user's balance at the restaurant. */
meal.post('/unifiedOrder/1', mealSignedIn, balanceFields, (c) => {
  const body = form<UnifiedPayment>(c)
  const meals = mealsOf(c.var.world)
  return payable(c, body.orderNo, body.payChannel, (order) => {
    const channel = Number(body.payChannel) as MealChannel
    const { amount, restaurant, user } = order
    if (channel < 4 || channel === 7 || (channel === 8 && !restaurant.couponPrice))
      return refuse(c, '暂不支持该支付方式')
    const complaint =
      channel === 6 && meals.passwords.complaint(user, (digits) => md5(digits) === body.payPwd)
    if (complaint) return refuse(c, complaint)
    if (!hasUnits(body, channel, amount, restaurant)) return refuse(c, '抵扣数量有误，请重新支付')
    const wrong = wrongField({ platformCfgId: (channel !== 5 && channel !== 8) || body.platformCfgId })
    if (wrong) return refuse(c, wrong)
    const refused = meals.pay(order, channel)
    return refused ? refuse(c, refused) : ok(c, { orderNo: order.number })
  })
})

meal.post('/pageBuyOrder/1', mealSignedIn, unused({ userId: id }), (c) => {
  const { buyOrderState, payState, payChannel, pageNo, pageSize } = form(c)
  const rows = mealsOf(c.var.world)
    .orders.filter(({ user, kind }) => user === c.var.user && kind === buyOrderState)
    .sort((a, b) => b.createdAt - a.createdAt)
    .map(orderView)
    .filter((order) => !payState || order.payState === payState)
    .filter((order) => !payChannel || order.payChannel === payChannel)
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

meal.post('/detailBuyOrder/1', mealSignedIn, (c) => {
  const order = own(c, form(c).buyOrderNo)
  return order ? ok(c, orderView(order)) : refuse(c, '订单不存在')
})

meal.post('/cancelPay/1', mealSignedIn, (c) => {
  const order = own(c, form(c).typeOrderNo)
  if (!order) return refuse(c, '订单不存在')
  if (order.paidAt) return refuse(c, '订单已支付，不能取消')
  mealsOf(c.var.world).cancel(order)
  return ok(c, order.number)
})
