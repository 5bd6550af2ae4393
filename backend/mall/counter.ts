import type { CounterOrderRequest, ScanPayment } from '../../src/common/api/counter'
import { accepts, id, money, oneOf, text } from '../accepts'
import { fenOf, yuan } from '../money'
import { isOpen, shopAddress } from '../records/catalogue/shops'
import { counterSale } from '../records/counter'
import { linesOf, paidFor, type Order } from '../records/order'
import { form, mall, mall2, ok, once, refuse, signedIn, type Call } from '../servers'

/** A shop's counter: its sales, and payments by the code on the customer's phone. */

/** Whether an order was placed at the counter of the user's own shop. */
export const isOwnSale = (c: Call, { offline, shops }: Order) =>
  offline && shops[0]?.shopId === c.var.world.shops.ofOwner(c.var.user.userId)?.id

mall2.post('/api/common/shop/getShopInfo', (c) => {
  const shop = c.var.world.shops.byId(form(c).shopId)
  return shop ? ok(c, { name: shop.name, address: shopAddress(shop) }) : refuse(c, '店铺不存在')
})

const saleFields = accepts<CounterOrderRequest>({
  amount: money,
  buyerMessage: text,
  paymentChannel: oneOf(1, 2),
  sellGroupType: oneOf(16),
  wlStatus: oneOf(1),
  shopId: id,
  userId: oneOf(0),
  orderSource: oneOf('KELVO_APP'),
})

mall.post('/api/common/vrelorder/createYmOrder', signedIn, saleFields, once, (c) => {
  const { world, user } = c.var
  const {
    amount = '',
    buyerMessage,
    paymentChannel,
    shopId,
  } = form<Record<keyof CounterOrderRequest, string>>(c)
  const shop = world.shops.ofOwner(user.userId)
  if (!shop || shop.id !== shopId) return refuse(c, '店铺不存在')
  if (!isOpen(shop)) return refuse(c, '店铺已停止营业')
  const price = fenOf(amount)
  if (!/^\d+\.\d\d$/.test(amount) || !price) return refuse(c, '金额有误')
  const order = world.orders.place(
    counterSale(shop, price, { channel: Number(paymentChannel), note: buyerMessage }),
  )
  return typeof order === 'string' ? refuse(c, order) : ok(c, { order_num: order.number }, '下单成功')
})

/** First digits of payment codes by payment channel. */
const codes: Record<string, RegExp> = { 1: /^1[0-5]\d{16}$/, 2: /^(2[5-9]|30)\d{14,22}$/ }

const scanFields = accepts<ScanPayment>({
  authCode: text,
  customStr: text,
  goodsName: oneOf('线下商品'),
  out_trade_no: id,
  payType: oneOf(1, 2),
  total_fee: money,
})

mall.post('/api/common/vrelorder/createMicroPayBusScan', signedIn, scanFields, (c) => {
  const { world } = c.var
  const sent = form<Record<keyof ScanPayment, string>>(c)
  const order = world.orders.byNumber(sent.out_trade_no)
  if (!order || !isOwnSale(c, order)) return refuse(c, '订单不存在')
  if (sent.total_fee !== yuan(paidFor(linesOf(order)).cash)) return refuse(c, '金额与订单不符')
  if (!codes[sent.payType ?? '']?.test(sent.authCode ?? '')) return refuse(c, '付款码无效，请顾客刷新后重试')
  const refusal = world.counter.charge(order, Number(sent.payType))
  return refusal ? refuse(c, refusal) : ok(c, null, '收款成功')
})
