/*
 * Lets a franchise store list its purchases, open one of them, and handle after-sales cases for
 * green goods, from application to withdrawal or return. The unit throughout is a `Purchase`, one
 * shop's part of an order, so an order from two suppliers appears as two entries. Lookups start
 * from the signed-in user's own orders or check the buyer of the case, and anything else is
 * answered as not found. Formatting is left to the views, while the state changes of a case happen
 * in the after-sales records.
 */
import type { GreenApplication } from '../../src/common/api/purchaseOrders'
import { afterSaleStates, type AfterSaleState } from '../../src/common/orders/afterSales'
import { orderStates, refundStates } from '../../src/common/orders/states'
import { openPaths } from '../../src/common/api/openPaths'
import { accepts, id, nested, oneOf, text, unused } from '../accepts'
import { giveUp, sendBack } from '../records/afterSales'
import type { Order, ShopOrder } from '../records/order'
import { type Call, form, json, listPage, mall, ok, once, refuse, signedIn } from '../servers'
import { greenAfterSale, kindOfPurchase, purchaseEntry, purchaseRecord } from './purchaseViews'

/** A franchise store's purchases. Suppliers see the same records. */

const unknown = '订单不存在'

interface Purchase {
  order: Order
  shop: ShopOrder
}

const allPurchases = (c: Call): Purchase[] =>
  c.var.world.orders.all
    // Goods sold by the store's salespeople do not enter its stock, and are listed separately.
    .filter(({ buyer, isPurchase, salesman }) => buyer === c.var.user && isPurchase && !salesman)
    .flatMap((order) => order.shops.map((shop) => ({ order, shop })))

/**
 * The list and the after-sales lookups leave out cancelled orders. The detail endpoint uses
 * `allPurchases` instead, to tell a cancelled purchase from an unknown one.
 */
const ownPurchases = (c: Call) => allPurchases(c).filter(({ order }) => !order.cancelled)

const supplierOf = (c: Call, { shopId }: ShopOrder) => c.var.world.shops.byId(shopId)?.name

/** The states that a tab of the list shows. No tab holds unpaid orders alone. */
const tabs: Record<string, number[]> = {
  3: [orderStates.toShip],
  4: [orderStates.toReceive],
  5: [orderStates.received, orderStates.evaluated],
  20: refundStates,
}

/**
 * An empty tab shows everything, and a tab without an entry in `tabs` shows nothing. Tab 5, for
 * example, holds both received and evaluated purchases.
 */
export const isInTab = ({ state }: ShopOrder, tab: number | string) =>
  tab === '' || Boolean(tabs[tab]?.includes(state))

mall.post('/api/appAchievement/appPurchaseOrderList', json, signedIn, (c) => {
  const { shippingState = '', options = '', pageNo, pageSize } = form(c)
  // A purchase must match the tab and contain the search text in the consignee's name, the phone
  // number or the name of one of its goods. Empty or blank text matches everything, because every
  // string includes the empty string.
  const found = ownPurchases(c).filter(
    ({ shop }) =>
      isInTab(shop, shippingState) &&
      [
        shop.address.consigneeName,
        shop.address.consigneePhone,
        ...shop.lines.map(({ goods }) => goods.name),
      ].some((text) => text.includes(options.trim())),
  )
  const { list, total } = listPage(found, pageNo, pageSize)
  const entry = ({ order, shop }: Purchase) => purchaseEntry(order, shop, supplierOf(c, shop))
  return ok(c, { list: list.map(entry), total })
})

mall.post('/api/appAchievement/appPurchaseOrderDetail', json, signedIn, (c) => {
  // The id is that of the shop's part, which list entries carry as `orderId`, not that of the
  // whole order.
  const found = allPurchases(c).find(({ shop }) => shop.id === c.var.text)
  if (!found) return refuse(c, unknown)
  // A cancelled purchase is a successful answer without data, not a refusal.
  if (found.order.cancelled) return ok(c, null)
  const record = purchaseRecord(found.order, found.shop, supplierOf(c, found.shop))
  // Here `isPubGoods` alone marks voucher goods.
  const orderDetailList = record.orderDetailList?.map((line) =>
    line.productType === 1 ? { ...line, productType: undefined, isPubGoods: 1 } : line,
  )
  return ok(c, { ...record, orderDetailList })
})

/** After-sales cases of green goods. */

const caseOf = (c: Call, shop: ShopOrder) => c.var.world.afterSales.all.find((sale) => sale.shop === shop)
/**
 * Someone else's case gives undefined just like a missing one, so callers need a single check.
 */
const ownCase = (c: Call) => {
  const sale = c.var.world.afterSales.byNumber(form(c).afterSaleNo)
  return sale?.order.buyer === c.var.user ? sale : undefined
}
const noCase = '售后单不存在'
const moved = '售后状态已变化，请刷新后再试'

const refusals: AfterSaleState[] = [
  afterSaleStates.refused,
  afterSaleStates.goodsRefused,
  afterSaleStates.closed,
]

const applicationFields = accepts<GreenApplication>({
  orderNo: id,
  afterSaleType: oneOf(0, 1),
  reason: text,
  details: text,
  afterSaleCredentials: nested,
})

mall.post('/api/green-sales/apply-sale', json, signedIn, applicationFields, once, (c) => {
  const {
    orderNo,
    afterSaleType,
    reason = '',
    details = '',
    afterSaleCredentials: pictures = [],
  } = form<GreenApplication>(c)
  if (!pictures.length) return refuse(c, '请上传凭证')
  // `orderNo` is compared with the serial number of the shop's part, not with `order.number`.
  const found = ownPurchases(c).find(({ shop }) => shop.serialNumber === orderNo)
  if (!found) return refuse(c, unknown)
  const { order, shop } = found
  if (kindOfPurchase(shop) !== 'green') return refuse(c, '该商品不支持售后')
  // After a refusal, the store may apply again.
  const previousCase = caseOf(c, shop)
  // The numbers must be off the lines before `apply` receives them. A case in any other state
  // keeps its numbers.
  if (previousCase && refusals.includes(previousCase.state))
    for (const line of shop.lines) delete line.caseNumber
  // Goods can be sent back only after they were shipped. Type 0 for an order still in `toShip`
  // therefore becomes a refund without a return, as type 1 is in every state.
  const returns = afterSaleType === 0 && shop.state !== orderStates.toShip
  const application = { order, shop, lines: shop.lines, returns, reason, details, pictures }
  // A received order is refused before `apply` runs, so no case is opened for it. A refusal by
  // `apply` itself gets the same message.
  return shop.state !== orderStates.received && c.var.world.afterSales.apply(application)
    ? ok(c, null, '申请成功')
    : refuse(c, '该订单已申请售后或不支持售后')
})

mall.post('/api/green-sales-after-sales/detail', json, signedIn, (c) => {
  const found = ownPurchases(c).find(({ shop }) => shop.serialNumber === form(c).serialNumber)
  const sale = found && caseOf(c, found.shop)
  return sale ? ok(c, greenAfterSale(c.var.world, sale)) : refuse(c, noCase)
})

mall.post('/api/green-sales/cancel', json, signedIn, (c) => {
  const sale = ownCase(c)
  if (!sale) return refuse(c, noCase)
  // The state is tested first, so `giveUp` runs only while the case is still to be examined.
  return sale.state === afterSaleStates.toExamine && giveUp(sale) ? ok(c, null, '取消成功') : refuse(c, moved)
})

mall.post(openPaths.orders.updateGreenAfterSale, json, signedIn, unused({ status: oneOf(5) }), (c) => {
  const sale = ownCase(c)
  if (!sale) return refuse(c, noCase)
  const { deliveryName = '', deliveryNo = '' } = form(c)
  // A parcel number is required, but the courier's name may stay empty. A missing number gets the
  // same answer as a case that `sendBack` does not accept.
  return deliveryNo && sendBack(sale, deliveryName, deliveryNo) ? ok(c) : refuse(c, moved)
})
