/*
 * Takes a purchase from the first checks through payment to receipt. Buying compares the request
 * with the listing and has the market create a purchase, whose serial number the client then uses
 * to ask whether it is ready. Signing either pays from the buyer's goods money at once or returns
 * what the chosen channel needs, in which case the bill registered here settles the purchase
 * later. Listing, address and receipt requests work on the same purchases, which are held by the
 * market of the request's world.
 */
import type {
  GoodsBalances,
  MarketPayType,
  NewPurchase,
  PayTypeQuery,
  PromotionOrder,
  PromotionOrderAddress,
  SignRequest,
} from '../../src/common/api/promotionOrders'
import { timeText } from '../dates'
import { accepts, count, id, money, oneOf, optional, text, wrongField } from '../accepts'
import { fenOf, yuan } from '../money'
import { form, listPage, ok, promotion, refuse, type Call } from '../servers'
import { addBills, alipayOrder, bankPage, cashierOf, unionPayOrder, weChatOrder } from '../switches/payments'
import type { Account } from './accounts'
import { open, own } from './calls'
import { marketOf } from './marketOf'
import { dueOf, isKept, type Purchase } from './records'

/** Purchases of units in the market. */

const cloudAccount = 31
const closed = '系统数据更新中，请稍后购买'

// Links an outside payment back to its purchase: the purchase number has to occur in what the
// payment side hands over. That is why signing passes the number into each channel's data. Without
// a match the result is undefined and there is no bill.
addBills((world, handed) => {
  const market = marketOf(world)
  const purchase = market.purchases.find(({ number }) => handed.includes(number))
  return (
    purchase && {
      title: `推广市场 ${purchase.listing.goods.of.name} ${purchase.count}${purchase.listing.goods.unit}`,
      amount: yuan(dueOf(purchase)),
      settle(result, at) {
        // Any other result leaves the purchase as it was.
        if (result !== 'success') return undefined
        // The cloud account is a balance inside this world, so the market has to draw the amount
        // from it. For the other channels the purchase is only recorded as paid at the given time.
        return purchase.channel === cloudAccount ? market.payFromCloud(purchase) : market.pay(purchase, at)
      },
    }
  )
})

// Asks for the buyer's money twice, once without an enterprise and once for the enterprise that
// makes these goods.
own('/api/login/queryUserWalletShop', (c, account) => {
  const market = marketOf(c.var.world)
  const goods = market.goods.find(({ id }) => id === String(form(c).productId))
  if (!goods) return refuse(c, '商品不存在')
  return ok<GoodsBalances>(c, {
    wallet: yuan(market.moneyOf(account)),
    walletShop: yuan(market.moneyOf(account, goods.enterprise)),
  })
})

const rightsFields = accepts<{ userId: string; productId: string; num: number }>({
  userId: id,
  productId: id,
  num: count,
})

own('/api/order/queryRights', rightsFields, (c, account) => {
  const market = marketOf(c.var.world)
  const { productId, num } = form(c)
  const goods = market.goods.find(({ id }) => id === String(productId))
  if (!goods) return refuse(c, '商品不存在')
  // Exactly the allowance still passes. Nothing is reserved here, so buying checks the allowance
  // again and refuses with the same code -20.
  return Number(num) > market.allowanceOf(account, goods) ? refuse(c, '超过今日限购数量', '-20') : ok(c)
})

/** Payment channels of the market: code, name, and limit per payment in yuan. */
const payTypes: [code: number, name: string, limit?: number][] = [
  [4, '货款支付'],
  [32, '企业转账'],
  [1, '微信支付', 5_000],
  [2, '支付宝', 50_000],
  [34, '银行卡快捷支付', 20_000],
  [40, '云闪付', 20_000],
  [35, '货款账户', 50_000],
  [30, '杉德快捷', 10_000],
  [cloudAccount, '杉德云账户', 50_000],
  [21, '银联在线支付', 50_000],
  [52, '支付宝大额', 100_000],
]

const payTypeFields = accepts<PayTypeQuery & { userId: string }>({
  modeCode: oneOf(10),
  sellerUserId: id,
  productId: id,
  userId: id,
})

// Channel 4 is the one entry with status 4. Channel 32 is listed as well, although buying and
// signing refuse it.
own('/api/payType/list', payTypeFields, listPayTypes)
function listPayTypes(c: Call) {
  return ok(
    c,
    payTypes.map(([channelCode, channelName, limitAmount]): MarketPayType => ({
      id: `p${channelCode}`,
      channelCode,
      channelName,
      limitAmount,
      status: channelCode === 4 ? 4 : 1,
    })),
  )
}

const purchaseFields = accepts<NewPurchase & { delistingUserId: string }>({
  listingOrderId: id,
  listingUserId: id,
  productId: id,
  productName: text,
  delistingUserId: id,
  delistingNumber: count,
  unitPrice: money,
  totalAmount: money,
  delistingStatus: oneOf(1),
  paymentChannel: count,
  payTypeId: id,
  channelStatus: oneOf(1),
})

own('/api/order/delistingBuying', purchaseFields, buy)
/**
 * Checks run from the listing through the market's state to stock, price and channel, and the
 * first failure decides the message. Success creates the purchase but takes no payment; the answer
 * is just its serial number, which the later requests send back.
 */
function buy(c: Call, buyer: Account) {
  const market = marketOf(c.var.world)
  const request = form<NewPurchase>(c)
  const units = Number(request.delistingNumber)
  const listing = market.listings.find(({ id }) => id === request.listingOrderId)
  // A missing listing, the buyer's own listing and ended goods all count as not offered and share
  // one message.
  const isOffered = listing && listing.owner !== buyer && !listing.goods.ended
  if (!isOffered || request.productId !== listing.goods.id) return refuse(c, '该挂单已下架，请重新选择')
  if (!market.isOpen()) return refuse(c, closed)
  if (!buyer.agreements.has(listing.goods.enterprise.id)) return refuse(c, '请先签署推广员协议')
  if (listing.goods.enterprise.soldOut) return refuse(c, '该企业今日产品已售罄，您可参与其它企业产品购买')
  const wrong = wrongField({
    listingUserId: request.listingUserId === market.sellerOf(listing),
    productName: request.productName === listing.goods.of.name,
  })
  if (wrong) return refuse(c, wrong)
  // Replaces the buyer's unpaid purchase of the same goods.
  market.letGo(buyer, listing.goods)
  // Checked only after the earlier unpaid purchase is let go, so that the replacement is not
  // measured against the one it replaces. A refusal from here on does not bring the earlier
  // purchase back.
  if (units > market.allowanceOf(buyer, listing.goods)) return refuse(c, '超过今日限购数量', '-20')
  // Nothing left and too little left get different messages, so this test has to come before the
  // comparison with the wanted units.
  if (!market.leftOf(listing)) return refuse(c, '该挂单已售完，请重新选择')
  if (units > market.leftOf(listing)) return refuse(c, '该挂单库存不足，请减少购买数量')
  // The client's prices are compared in whole fen, which avoids rounding trouble. At a price of
  // 1250 fen, 4 units must come with a total of 50.00 yuan, that is 5000 fen.
  if (fenOf(request.unitPrice) !== listing.price || fenOf(request.totalAmount) !== listing.price * units)
    return refuse(c, '商品价格已变动，请重新选择')
  // Both fields must name the same channel, such as p2 together with the number 2. The comparison
  // is strict, so the text "2" would not match.
  const channel = payTypes.find(
    ([code]) => `p${code}` === request.payTypeId && code === request.paymentChannel,
  )
  if (!channel || channel[0] === 32) return refuse(c, '暂不支持该支付方式')
  const [code, , limit] = channel
  // Limits are in yuan and prices in fen. Channel 1 allows 5,000 yuan, so 500,000 fen passes and
  // 500,001 is refused. Channels without a limit skip the test.
  if (limit && listing.price * units > limit * 100) return refuse(c, '金额已超出限制金额！')
  return ok(c, market.ask({ buyer, listing, count: units, channel: code }).number)
}

/** Finds a purchase of the signed-in buyer. */
const purchaseOf = (c: Call, buyer: Account) =>
  marketOf(c.var.world).purchases.find((each) => each.number === form(c).serialNumber && each.buyer === buyer)

own('/api/order/queryOrderBySerialNumber', (c, buyer) => {
  const purchase = purchaseOf(c, buyer)
  if (purchase && !isKept(purchase)) return refuse(c, '订单已关闭，请重新购买')
  // A purchase counts as ready only once it is as old as the market's slowness in milliseconds. An
  // unknown number gets the same answer as one that is too young, so the client cannot tell them
  // apart and may simply ask again.
  const isReady = purchase && Date.now() - purchase.at >= marketOf(c.var.world).slowness
  return isReady ? ok(c, { serialNumber: purchase.number }) : refuse(c, '订单生成中')
})

/** What each channel needs for a signed purchase. All others use a cashier's page. */
const signed: Record<number, (c: Call, number: string) => unknown> = {
  1: (_, number) => weChatOrder(number),
  2: (_, number) => ({ payString: alipayOrder(number) }),
  21: (c, number) => bankPage(cashierOf(c, number)),
  30: (_, number) => ({ tradeNo: number }),
  31: (_, number) => ({ tradeNo: number }),
  // The payment data is JSON text within the JSON answer, so the client has to parse it
  // separately.
  40: (_, number) => ({ payData: JSON.stringify({ metadata: { transFlwNo: unionPayOrder(number) } }) }),
  41: (_, number) => ({
    payData: JSON.stringify({ appid: 'wx0', gh_appid: 'gh_000000000000', token: number }),
  }),
  45: (c, number) => ({ expend: { pay_info: cashierOf(c, number) } }),
  51: (_, number) => ({ payData: unionPayOrder(number) }),
  52: (c, number) => ({ payData: JSON.stringify({ mp_param: cashierOf(c, number) }) }),
  54: (_, number) => ({ payData: unionPayOrder(number) }),
}

const signFields = accepts<SignRequest>({
  serialNumber: id,
  type: count,
  paymentChannel: id,
  channelStatus: oneOf(1),
  ip: optional(text),
})

own('/api/order/signOrder', signFields, sign)
function sign(c: Call, buyer: Account) {
  const market = marketOf(c.var.world)
  const purchase = purchaseOf(c, buyer)
  if (!purchase) return refuse(c, '订单不存在')
  // Tested before the purchase is checked for being kept, so a paid one always gets the message
  // about paying twice.
  if (purchase.paidAt) return refuse(c, '订单已支付，请勿重复支付')
  if (!isKept(purchase)) return refuse(c, '订单已关闭，请重新购买')
  const { type, paymentChannel } = form(c)
  // The fields are swapped compared with buying: here type holds the code and paymentChannel the
  // id with its p, such as 2 and p2.
  const channel = payTypes.find(([code]) => code === Number(type) && `p${code}` === paymentChannel)
  if (!channel || channel[0] === 32) return refuse(c, '暂不支持该支付方式')
  const [code, , limit] = channel
  if (limit && dueOf(purchase) > limit * 100) return refuse(c, '金额已超出限制金额！')
  // The channel is fixed when buying. To pay another way the buyer has to make a new purchase.
  if (purchase.channel !== code) return refuse(c, '支付方式与订单不符')
  // Channels without an entry in the table, such as 34, get the cashier's page as payData. Only
  // channel 4 goes on to the payment below.
  if (code !== 4)
    return ok(c, signed[code]?.(c, purchase.number) ?? { payData: cashierOf(c, purchase.number) })
  // Returns the text of a refusal, or nothing when the payment went through.
  const refusal = market.payFromMoney(purchase)
  return refusal ? refuse(c, refusal) : ok(c)
}

/** Filters by the list's tabs. One tab covers all refund states. */
const isIn = (tab: unknown, state: number) => !tab || (Number(tab) === 4 ? state >= 4 : Number(tab) === state)

/** Units stored by the market have no delivery state. */
const stateOf = ({ delivery }: Purchase) => delivery?.state ?? 0

open('/api/common/address/selectDeliveryInfo', (c, buyer) => {
  const market = marketOf(c.var.world)
  const { status, pageNum, pageSize } = form(c)
  // Only the buyer's paid purchases are shown, and a missing status lets all their states through.
  // Filtering copies the array, so the sort does not disturb the market's purchases.
  const rows = market.purchases
    .filter((each) => each.buyer === buyer && each.paidAt && isIn(status, stateOf(each)))
    .sort((a, b) => b.at - a.at)
  const page = listPage(rows, pageNum, pageSize)
  // Built after paging, so offers are looked up just for the rows on the page. Units without a
  // delivery get logistics status 0 and is_sales 3. Here is_sale is 0 for ended goods, where the
  // market's goods rows use 2, and sold_out is 1 while there are offers for this buyer.
  const list = page.list.map((purchase): PromotionOrder => {
    const { number, listing, count, channel, at, delivery } = purchase
    const { goods } = listing
    return {
      id: number,
      deliveryId: `D${number}`,
      serial_number: number,
      create_time: timeText(at),
      remark: '',
      shop_name: goods.enterprise.shop.name,
      product_id: goods.id,
      product_name: goods.of.name,
      image_url: goods.of.pictures[0]!,
      packing: `${goods.of.skus[0]!.name}/${goods.unit}`,
      unit_price: yuan(listing.price),
      delisting_number: count,
      total_amount: yuan(dueOf(purchase)),
      payment_channel: channel,
      logistics_status: stateOf(purchase),
      logistics_num: delivery?.waybill,
      is_sale: goods.ended ? 0 : 1,
      sold_out: market.offersOf(goods, buyer).length ? 1 : 0,
      is_sales: delivery ? 1 : 3,
      shopLimit: goods.enterprise.soldOut ? 1 : 0,
    }
  })
  // The list must come after the spread, because it replaces the raw purchases of the page with
  // the finished rows.
  return ok(c, { ...page, list })
})

/**
 * Accepts the number with or without the D that the order list puts before it as deliveryId.
 */
const ofNumber = (c: Call, id = '') =>
  marketOf(c.var.world).purchases.find(({ number }) => number === id.replace(/^D/, ''))

/** The number is secret, so only the buyer can know it. */
promotion.post('/api/common/address/selectOrderDetails', (c) => {
  // An unknown number is not refused: the answer is ok without an address.
  const buyer = ofNumber(c, form(c).orderId)?.buyer
  const home = buyer && c.var.world.addresses.homeOf(buyer.user.userId)
  return ok<PromotionOrderAddress | undefined>(
    c,
    home && {
      real_name_shop: home.consigneeName,
      phone_shop: home.consigneePhone,
      province_shop: home.province,
      city_shop: home.city,
      country_shop: home.county,
      other_address_shop: home.detailed,
    },
  )
})

const receiptFields = accepts<{ id: string; logisticsStatus: 3 }>({ id, logisticsStatus: oneOf(3) })

promotion.post('/api/common/address/confirmReceipt', receiptFields, (c) => {
  const { id } = form(c)
  // The id may belong to a purchase's delivery or to a pick-up, and purchases are tried first.
  const parcel = ofNumber(c, id)?.delivery ?? marketOf(c.var.world).pickUps.find((each) => each.id === id)
  // Confirming twice succeeds and leaves the first time of receipt unchanged.
  if (parcel?.state === 3) return ok(c, null, '已确认收货')
  // Only a shipped parcel, state 2, can become received. An id that matches nothing ends here too.
  if (parcel?.state !== 2) return refuse(c, '订单还未发货')
  parcel.state = 3
  // An address distinguishes a pick-up from a purchase's delivery, and only pick-ups record when
  // they were received.
  if ('address' in parcel) parcel.receivedAt = Date.now()
  return ok(c, null, '确认收货成功')
})
