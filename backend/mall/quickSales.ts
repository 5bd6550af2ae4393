import type {
  CombinedPurchase,
  PendingPurchase,
  PurchaseMode,
  QuickSalesQuery,
  SalesmanPurchase,
  SinglePurchase,
  StockUpRequest,
  StorePurchaseDetail,
} from '../../src/common/api/quickSales'
import { midnight, midnightOf, inMallTime } from '../../src/common/dates'
import { day, timeText } from '../dates'
import { accepts, count, id, nested, oneOf, text, unused, wrongField } from '../accepts'
import { yuanNumber } from '../money'
import { cancel, dueOf, isQuickSale, receive, type Order, type ShopOrder } from '../records/order'
import { commissionOf, onlyLine, type Waiting } from '../records/quickSales'
import { type Call, form, json, listPage, mall, ok, refuse, signedIn } from '../servers'
import { addresseeOf, detailOf, goodsIn, saleOf, shopOf, stateOf, storePurchase } from './quickSaleViews'

/** Quick sales from the side of their buyers, the salesperson and the store. */

const unknown = '订单不存在'
/** These services send the reason of a refusal in a field of their own. */
const decline = (c: Call, massage: string) => c.json({ code: 500, success: false, data: null, massage })

const pageOf = <Row>(c: Call, rows: Row[]) => {
  const { pageNo, pageSize } = form<{ pageNo: number; pageSize: number }>(c)
  return listPage(rows, pageNo, pageSize)
}
/** Most lists here return plain rows. */
const rows = <Row>(c: Call, found: Row[], show: (row: Row) => unknown) =>
  ok(c, pageOf(c, found).list.map(show))
const sales = (c: Call, found: Order[]) => rows(c, found, (order) => saleOf(c, order))

const isIn = (status: unknown, order: Order, shop: ShopOrder) =>
  ['', '-1', String(stateOf(order, shop))].includes(String(status ?? ''))
const holds = (words = '', ...texts: string[]) => texts.some((text) => text.includes(words.trim()))

/** Requests of buyers. */

const boughtBy = (c: Call) => c.var.world.orders.of(c.var.user).filter(isQuickSale)
const bought = (c: Call) =>
  boughtBy(c).find((order) => onlyLine(order).shop.serialNumber === form(c).orderNumber)

mall.post('/api/mobile/order/quick-sale/query/user-order', json, signedIn, (c) => {
  const { keyword, orderStatus } = form(c)
  const found = boughtBy(c).filter((order) => {
    const { shop, line } = onlyLine(order)
    return isIn(orderStatus, order, shop) && holds(keyword, line.goods.name)
  })
  return sales(c, found)
})

mall.post('/api/mobile/order/cancel', json, signedIn, unused({ type: oneOf('quick-sale') }), (c) => {
  const order = bought(c)
  if (!order) return decline(c, unknown)
  return cancel(order) ? ok(c) : decline(c, '订单已支付，不能取消')
})

mall.post('/api/mobile/order/confirm-receipt', json, signedIn, (c) => {
  const isPurchase = form(c).type === 'quick-sale-purchase'
  const order = isPurchase ? purchaseBy(c)?.order : bought(c)
  if (!order) return decline(c, unknown)
  return receive(onlyLine(order).shop) ? ok(c) : decline(c, '该订单不能确认收货')
})

mall.post('/api/mobile/order/quick-sale/query/order-details', json, signedIn, (c) => {
  const found = c.var.world.orders.all.find(
    (order) => isQuickSale(order) && onlyLine(order).shop.serialNumber === form(c).orderNumber,
  )
  if (!found || (found.buyer !== c.var.user && !soldBy(c).includes(found))) return decline(c, unknown)
  return ok(c, found.cancelled ? null : detailOf(c, found))
})

/** Requests of salespeople. */

const soldBy = (c: Call) =>
  c.var.world.orders.all.filter(
    (order) => isQuickSale(order) && order.salesman === c.var.user && order.paidAt !== undefined,
  )
const purchasesBy = (c: Call) =>
  c.var.world.quickSales.purchases.filter(({ order }) => order.salesman === c.var.user)
const purchaseBy = (c: Call) => purchasesBy(c).find(({ made }) => made.serialNumber === form(c).orderNumber)

mall.post('/api/mobile/order/quick-sale/query/statistics', json, signedIn, (c) => {
  const sales = soldBy(c)
  const earned = sales.reduce((sum, order) => sum + commissionOf(order), 0)
  return ok(c, { num: sales.length, expectedIncome: yuanNumber(earned) })
})

/** Days covered by each time filter. */
const reach: Record<string, number> = { 3: 30, 4: 91, 5: 182 }
function isWithin({ createdAt }: Order, time = '') {
  const today = midnight(Date.now())
  if (time === '1') return createdAt >= today
  if (time === '11') {
    const now = inMallTime(today)
    const monthBegins = (by: number) => midnightOf(now.getUTCFullYear(), now.getUTCMonth() + by, 1)
    return createdAt < monthBegins(0) && createdAt >= monthBegins(-1)
  }
  return !reach[time] || createdAt >= Date.now() - reach[time] * day
}

mall.post('/api/mobile/order/quick-sale/query/order', json, signedIn, (c) => {
  const { keyword, orderStatus, distributionMode = '-1', timeScreening } = form<QuickSalesQuery>(c)
  const found = soldBy(c).filter((order) => {
    const { shop, line } = onlyLine(order)
    return (
      isIn(orderStatus, order, shop) &&
      ['-1', order.pickUp ? '1' : '0'].includes(distributionMode) &&
      isWithin(order, timeScreening) &&
      holds(keyword, line.goods.name, shop.serialNumber)
    )
  })
  return sales(c, found)
})

const modes: Record<Waiting['way'], PurchaseMode> = { direct: 1, together: 2, tooFew: 3 }

const keyOf = ({ number, way, sku }: Waiting) => ({
  orderNumber: number,
  purchaseMode: modes[way],
  repositoryId: sku.id,
})

const waiting = (c: Call) => c.var.world.quickSales.waitingFor(c.var.user)
const waitingOne = (c: Call, number: string | undefined) => waiting(c).find((each) => each.number === number)
const paidIn = ({ sales }: Waiting) => yuanNumber(sales.reduce((sum, order) => sum + dueOf(order), 0))
const isStocked = '该订单已进货，请勿重复操作'

mall.post('/api/mobile/order/quick-sale-purchase/query/statistics', json, signedIn, (c) =>
  ok(c, {
    toBeReceivedNum: waiting(c).length,
    inStockNum: purchasesBy(c).filter(({ order }) => !order.cancelled).length,
  }),
)

mall.post('/api/mobile/order/quick-sale-purchase/query/pending-order', json, signedIn, (c) =>
  rows(c, waiting(c), (each): PendingPurchase => ({
    ...keyOf(each),
    ...shopOf(c, each.goods.shopId),
    productImageUrl: each.sku.picture,
    productName: each.goods.name,
    productDetailGroupName: each.sku.name,
    minimumOrderQuantity: each.goods.minimum,
    totalBuyNum: each.pieces,
    actualAmount: paidIn(each),
  })),
)

mall.post('/api/mobile/order/quick-sale-purchase/query/single-pending', json, signedIn, (c) => {
  const found = waitingOne(c, form(c).orderNumber)
  return found ? sales(c, found.sales) : decline(c, isStocked)
})

mall.post('/api/mobile/order/quick-sale-purchase/query/combined-pending', json, signedIn, (c) => {
  const found = waiting(c).find(({ way, sku }) => way !== 'direct' && sku.id === form(c).repositoryId)
  return sales(c, found?.sales ?? [])
})

mall.post(
  '/api/mobile/order/quick-sale-purchase/query/single-consolidated',
  json,
  signedIn,
  unused({ purchaseMode: oneOf(1), repositoryId: id }),
  (c) => {
    const found = waitingOne(c, form(c).orderNumber)
    const [sale] = found?.sales ?? []
    if (!found || !sale) return decline(c, isStocked)
    return ok<SinglePurchase>(c, {
      ...keyOf(found),
      productQuantity: found.pieces,
      totalAmount: paidIn(found),
      minimumOrderQuantity: found.goods.minimum,
      addressId: '',
      ...addresseeOf(onlyLine(sale).shop.address),
    })
  },
)

mall.post(
  '/api/mobile/order/quick-sale-purchase/query/combined-consolidated',
  json,
  signedIn,
  unused({ purchaseMode: oneOf(2, 3), repositoryId: id }),
  (c) => {
    const found = waitingOne(c, form(c).orderNumber)
    if (!found) return decline(c, isStocked)
    return ok<CombinedPurchase>(c, {
      ...keyOf(found),
      quantity: found.pieces,
      buyerNum: new Set(found.sales.map(({ buyer }) => buyer)).size,
      totalAmount: paidIn(found),
      freight: yuanNumber(c.var.world.quickSales.freightOf(found)),
    })
  },
)

const stockUpFields = accepts<StockUpRequest>({
  addressId: text,
  addresseeDetailedAddress: text,
  addresseeName: text,
  addresseePhone: text,
  addresseeRole: oneOf(1, 2, 3),
  distributionMode: oneOf(0),
  initiator: oneOf(1),
  minimumOrderQuantity: count,
  orderSource: oneOf(1),
  paymentChannel: oneOf(0),
  products: nested,
  purchaseMode: oneOf(1, 2, 3),
  quickSaleOrderNumber: id,
})

mall.post('/api/mobile/order/quick-sale-purchase/pre', json, signedIn, stockUpFields, (c) => {
  const sent = form<StockUpRequest>(c)
  const found = waitingOne(c, sent.quickSaleOrderNumber)
  if (!found) return refuse(c, isStocked)
  const [wanted] = sent.products ?? []
  if (wanted?.repositoryId !== found.sku.id || wanted.quantity !== found.pieces)
    return refuse(c, '购买数量有变化，请重新确认')
  const wrong = wrongField({
    purchaseMode: Number(sent.purchaseMode) === modes[found.way],
    minimumOrderQuantity: Number(sent.minimumOrderQuantity) === found.goods.minimum,
    // A single buyer receives the goods. Several buyers collect them from the salesperson or the store.
    addresseeRole: (Number(sent.addresseeRole) === 1) === (found.way === 'direct'),
  })
  if (wrong) return refuse(c, wrong)
  const { addresseeName = '', addresseePhone = '', addresseeDetailedAddress = '' } = sent
  const isComplete = [addresseeName, addresseePhone, addresseeDetailedAddress].every((text) => text.trim())
  if (found.way !== 'direct' && !isComplete) return refuse(c, '收货信息不完整')
  const typed = {
    consigneeName: addresseeName,
    consigneePhone: addresseePhone,
    province: '',
    city: '',
    county: '',
    detailed: addresseeDetailedAddress,
  }
  const purchase = c.var.world.quickSales.stockUp(c.var.user, found, typed)
  return typeof purchase === 'string' ? refuse(c, purchase) : ok(c)
})

mall.post('/api/mobile/order/quick-sale-purchase/query/order', json, signedIn, (c) => {
  const found = purchasesBy(c).filter(({ order, made }) => isIn(form(c).orderStatus, order, made))
  return rows(c, found, ({ order, made, line }): SalesmanPurchase => {
    const { productDetailGroupName: repositoryName, ...goods } = goodsIn(line)
    return {
      orderNumber: made.serialNumber,
      orderStatus: stateOf(order, made),
      ...goods,
      repositoryName,
      userName: made.address.consigneeName,
      userPhone: made.address.consigneePhone,
      createdTime: timeText(order.createdAt),
    }
  })
})

mall.post('/api/mobile/order/quick-sale-purchase/query/order-details', json, signedIn, (c) => {
  const purchase = purchaseBy(c)
  return purchase ? ok(c, detailOf(c, purchase.order)) : decline(c, unknown)
})

/** Requests of stores. */

const storePurchases = (c: Call) =>
  c.var.world.quickSales.purchases.filter(({ order }) => order.buyer === c.var.user)

mall.post('/api/mobile/order/franchise/salesperson/list', json, signedIn, (c) => {
  const { productName, orderStatus } = form(c)
  const found = storePurchases(c).filter(
    ({ order, made, line }) => isIn(orderStatus, order, made) && holds(productName, line.goods.name),
  )
  const { list, hasNextPage } = pageOf(c, found)
  return ok(c, { list: list.map((purchase) => storePurchase(c, purchase)), isLastPage: !hasNextPage })
})

mall.post('/api/sub-order-detail/franchise/salesperson/detail-order', json, signedIn, (c) => {
  const purchase = storePurchases(c).find(({ made }) => made.id === form(c).id)
  if (!purchase) return decline(c, unknown)
  const { made } = purchase
  return ok<StorePurchaseDetail>(c, {
    ...storePurchase(c, purchase),
    ...addresseeOf(made.address),
    deliveryTime: timeText(made.parcels[0]?.journey.at(-1)?.at),
    confirmReceiptTime: timeText(made.receivedAt),
  })
})

mall.post('/api/mobile/order/quick-sale-purchase/reject', json, signedIn, (c) => {
  const purchase = storePurchases(c).find(({ made }) => made.serialNumber === form(c).orderNumber)
  if (!purchase) return refuse(c, unknown)
  if (!purchase.order.freight) return refuse(c, '已满足起购数量的订单不能驳回')
  return cancel(purchase.order) ? ok(c) : refuse(c, '订单已支付或已驳回')
})
