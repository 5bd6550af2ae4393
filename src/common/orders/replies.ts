import type { OrderAddress } from '../api/address'
import type { AfterSaleProduct, AfterSaleSummary } from '../api/afterSales'
import type { Yuan } from '../api/goods'
import type { OrderRecord } from '../api/orderRecords'
import type { MemberOrder, MemberOrderDetail, MemberOrderShop } from '../api/orders'
import type { PurchaseOrder, PurchaseOrderLine } from '../api/purchaseOrders'
import type { ShopOrderEntry } from '../api/shopOrders'
import type { StoreOrderEntry } from '../api/storeOrders'
import { goodsKinds, kindNumbered } from '../goodsKinds'
import { orderKinds, sumOf, type Order, type OrderLine, type ShopOrder } from './order'
import {
  orderStateText,
  pickupOrderStatus,
  purchaseStates,
  shopListStates,
  storeOrderStatus,
  userOrderStatus,
} from './states'

/**
 * Orders as the servers send them, read into the one that pages know. A reply names what it knows: all else, and what
 * it leaves empty, is as here.
 */
const unknownLine: OrderLine = {
  detailId: '',
  productId: '',
  repositoryId: '',
  productImage: '',
  productName: '',
  tags: [],
  groupName: '',
  price: 0,
  quantity: 0,
  childOrderStatus: 0,
  childOrderNumber: '',
  pickUp: false,
  productSupportRefund: false,
  applyAfterSale: false,
  afterSaleNo: '',
}
const unknownShop: ShopOrder = {
  orderId: '',
  serialNumber: '',
  shopId: '',
  shopName: '',
  shopPhone: '',
  shopAddress: '',
  offline: false,
  shipNumber: '',
  emsName: '',
  mainApplyAfterSale: false,
  supportRefund: false,
  hasCases: false,
  refundRefusal: '',
  lines: [],
}
const unknownOrder: Order = {
  orderId: '',
  orderNumber: '',
  serialNumber: '',
  orderStatus: 0,
  status: '',
  pickUp: false,
  isPubGoods: orderKinds.ordinary,
  paymentChannel: 0,
  totalAmount: 0,
  totalVor: 0,
  wexaVor: 0,
  couponAmount: 0,
  createTime: '',
  payTime: '',
  confirmReceiptTime: '',
  shippingTime: '',
  buyerMessage: '',
  isSentForShop: false,
  shops: [],
}

type Known<Whole> = { [Field in keyof Whole]?: Whole[Field] | null }

/** Whether a value says more than what holds without it: something, and a number where one belongs. */
const isKnown = (value: unknown, unknown: unknown) =>
  value != null && (typeof unknown !== 'number' || Number.isFinite(Number(value)))

const reader =
  <Whole extends object>(unknown: Whole) =>
  (known: Known<Whole>): Whole => ({
    ...unknown,
    ...Object.fromEntries(
      Object.entries(known).filter(([field, value]) => isKnown(value, unknown[field as keyof Whole])),
    ),
  })
export const readLine = reader(unknownLine)
export const readShop = reader(unknownShop)
export const readOrder = reader(unknownOrder)

const isOne = (code: unknown) => String(code) === '1'
const isOffline = ({ remark }: { remark?: string }) => remark === '线下订单'

/** Some records hold the word "null" where nothing is known. */
const known = (text: string | null | undefined) => (text && text !== 'null' ? text : '')
const addressIn = (record: OrderAddress): OrderAddress => ({
  consigneeName: known(record.consigneeName),
  consigneePhone: known(record.consigneePhone),
  province: known(record.province),
  city: known(record.city),
  county: known(record.county),
  detailed: known(record.detailed),
})

/** What a piece costs in an order of this kind. */
const priceIn = (isPubGoods: number, { price, vrel }: { price: Yuan; vrel?: Yuan }) =>
  (isPubGoods === orderKinds.flashSale && vrel) || price

/** An entry of the member's list. */
export function orderOfList(entry: MemberOrder): Order {
  const { isPubGoods, orderStatus, ymOrderShopLists } = entry
  const isUnpaid = orderStatus === 0
  // A paid order goes its own way in each shop, and this is the way in one of them.
  const shops = (ymOrderShopLists ?? []).filter(
    (shop) => isUnpaid || shop.serialNumber === entry.serialNumber,
  )
  const lines = shops.flatMap((shop) => shop.ymOrderDetailList ?? [])
  return readOrder({
    orderId: entry.orderId,
    orderNumber: entry.orderNumber,
    serialNumber: entry.serialNumber,
    orderStatus,
    status: statusIn(entry, shops[0]),
    pickUp: isOne(entry.wlStatus),
    isPubGoods,
    paymentChannel: Number(entry.paymentChannel),
    totalAmount: entry.totalAmount,
    // Before payment only the lines know them.
    totalVor: isUnpaid ? sumOf(lines.map((line) => line.totalVor)) : entry.totalVor,
    wexaVor: isUnpaid ? sumOf(lines.map((line) => line.wexaVor)) : entry.wexaVor,
    confirmReceiptTime: lines[0]?.confirmReceiptTime,
    shops: shops.map((shop) =>
      readShop({
        orderId: shop.orderId,
        serialNumber: shop.serialNumber,
        shopId: shop.shopId,
        shopName: shop.shopName,
        offline: isOffline(isUnpaid ? entry : shop),
        shipNumber: shop.shipNumber,
        mainApplyAfterSale: isOne(shop.mainApplyAfterSale),
        supportRefund: isOne(shop.supportRefund),
        hasCases: Boolean(entry.version),
        lines: (shop.ymOrderDetailList ?? []).map((line) =>
          readLine({
            detailId: line.orderDetailId,
            productImage: line.productImage,
            productName: line.productName,
            groupName: line.groupName,
            price: priceIn(isPubGoods, line),
            quantity: line.quantity,
            childOrderStatus: shop.orderStatus,
            pickUp: isOne(shop.wlStatus),
            productSupportRefund: isOne(line.productSupportRefund),
            applyAfterSale: Boolean(line.afterSaleNo),
            afterSaleNo: line.afterSaleNo,
          }),
        ),
      }),
    ),
  })
}

/** A paid order's shop tells how far it is. */
function statusIn({ orderStatus }: MemberOrder, shop: MemberOrderShop | undefined) {
  const text = orderStateText(userOrderStatus, orderStatus, shop?.wlStatus) ?? ''
  return orderStatus === 0 || text === '待自提' ? text : shop?.status || text
}

/** An entry in the list of the store where the goods of quick sales are fetched. */
export function orderOfQuickMarket(entry: MemberOrder, tag: string): Order {
  const order = orderOfList(entry)
  const { consigneeName = '', consigneePhone = '' } = entry
  return {
    ...order,
    status: orderStateText(pickupOrderStatus, order.orderStatus) ?? '--',
    payTime: entry.payTime ?? '',
    address: addressIn({ consigneeName, consigneePhone, province: '', city: '', county: '', detailed: '' }),
    shops: order.shops.map((shop) => ({
      ...shop,
      lines: shop.lines.map((line) => ({ ...line, tags: [tag] })),
    })),
  }
}

/** The order on its buyer's page; `isPubGoods` is the kind by which it was asked for. */
export function orderOfDetail(detail: MemberOrderDetail, isPubGoods = detail.isPubGoods): Order {
  const shops = detail.orderList ?? []
  return readOrder({
    orderId: shops[0]?.orderId,
    orderNumber: detail.orderNumber,
    serialNumber: shops[0]?.serialNumber,
    orderStatus: Number(detail.shippingState),
    pickUp: isOne(detail.wlStatus),
    isPubGoods,
    paymentChannel: Number(detail.paymentChannel),
    totalAmount: sumOf(shops.map((shop) => shop.totalAmount)),
    totalVor: sumOf(shops.map((shop) => shop.totalVor)),
    wexaVor: sumOf(shops.map((shop) => shop.wexaVor)),
    couponAmount: sumOf(shops.map((shop) => shop.couponAmount)),
    createTime: detail.createTime,
    payTime: detail.payTime,
    confirmReceiptTime: detail.confirmReceiptTime,
    buyerMessage: detail.buyerMessage,
    address: addressIn(detail),
    shops: shops.map((shop) =>
      readShop({
        orderId: shop.orderId,
        serialNumber: shop.serialNumber,
        shopId: shop.shopId,
        shopName: shop.shopName,
        shopPhone: shop.shopPhone,
        shopAddress: shop.shopAddress,
        shipNumber: shop.shipNumber,
        emsName: shop.emsName,
        mainApplyAfterSale: isOne(shop.mainApplyAfterSale),
        supportRefund: isOne(shop.supportRefund),
        hasCases: Boolean(shop.version),
        refundRefusal: shop.refundDenyReason,
        lines: (shop.orderDetailList ?? []).map((line) =>
          readLine({
            detailId: line.detailId,
            productId: line.productId,
            productImage: line.productImageUrl,
            productName: line.productName,
            groupName: line.productDetailGroupName,
            price: priceIn(isPubGoods, line),
            quantity: line.quantity,
            childOrderStatus: line.childOrderStatus,
            childOrderNumber: line.childOrderNumber,
            pickUp: isOne(line.wlStatus),
            productSupportRefund: isOne(line.productSupportRefund),
            applyAfterSale: isOne(line.applyAfterSale),
            afterSaleNo: line.afterSaleNo,
          }),
        ),
      }),
    ),
  })
}

/** A shop's order as the shop has it; `isPubGoods` is the kind by which it was asked for. */
export function orderOfRecord(record: OrderRecord, isPubGoods: number): Order {
  const { id: orderId, orderStatus, serialNumber, shopId, shopName, shopPhone, shopAddress } = record
  const pickUp = isOne(record.wlStatus)
  return readOrder({
    orderId,
    orderNumber: record.orderMainNumber,
    serialNumber: record.orderNum || serialNumber,
    orderStatus,
    pickUp,
    isPubGoods,
    paymentChannel: Number(record.paymentChannel),
    totalAmount: record.totalAmount,
    totalVor: record.total_vor,
    wexaVor: record.wexaVor,
    couponAmount: record.couponsAmount,
    createTime: record.createTime,
    confirmReceiptTime: record.confirm_receipt_time,
    shippingTime: record.shippingTime,
    buyerMessage: record.buyer_message,
    isSentForShop: Number(record.isSharedGoods) === 2,
    address: addressIn(record),
    shops: [
      readShop({
        orderId,
        serialNumber,
        shopId,
        shopName,
        shopPhone,
        shopAddress,
        offline: isOffline(record),
        shipNumber: record.shipNumber,
        emsName: record.emsname,
        lines: (record.items ?? []).map((line) =>
          readLine({
            detailId: line.detailId,
            productId: line.productId,
            repositoryId: line.repositoryId,
            productImage: line.productImageUrl,
            productName: line.productName,
            groupName: line.productDetailGroupName ?? line.productdetailgroupname,
            price: priceIn(isPubGoods, line),
            quantity: line.quantity,
            childOrderStatus: line.orderStatus,
            pickUp,
          }),
        ),
      }),
    ],
  })
}

/** An entry in the list of the shop that sells the goods. */
export function orderOfShopList(entry: ShopOrderEntry): Order {
  const { id: orderId, shippingState: orderStatus, isPubGoods, version, wlStatus } = entry
  const goods = entry.orderList?.[0] ?? entry
  return readOrder({
    orderId,
    serialNumber: entry.serialNumber,
    orderStatus,
    status: orderStateText(shopListStates, orderStatus, wlStatus),
    pickUp: isOne(wlStatus),
    isPubGoods,
    totalAmount: goods.totalAmount,
    totalVor: goods.totalVor,
    createTime: goods.orderCreateTime ?? entry.payTime,
    confirmReceiptTime: entry.orderConfirmReceiptTime ?? goods.orderDetailList?.[0]?.orderConfirmReceiptTime,
    address: {
      consigneeName: known(entry.consigneeName),
      consigneePhone: known(entry.consigneePhone),
      province: '',
      city: '',
      county: '',
      detailed: '',
    },
    shops: [
      readShop({
        orderId,
        serialNumber: entry.serialNumber,
        offline: entry.remark === '线下订单',
        shipNumber: entry.shipNumber,
        hasCases: Boolean(version),
        lines: (goods.orderDetailList ?? []).map((line) =>
          readLine({
            detailId: line.id ?? line.productId ?? line.orderDetailId,
            productId: line.productId,
            productImage: line.goodImageUrl ?? line.productImageUrl,
            productName: line.productName,
            groupName: line.groupName ?? line.productDetailGroupName,
            price: line.cost_price ?? (isPubGoods === orderKinds.flashSale ? line.vrel : null) ?? line.price,
            quantity: line.quantity,
            childOrderStatus: orderStatus,
          }),
        ),
      }),
    ],
  })
}

/** An entry in a franchise store's list of what it sells for vouchers and in green sales. */
export function orderOfStoreList(entry: StoreOrderEntry): Order {
  const { id: orderId, serialNumber, shippingState, wlStatus, consigneeName, consigneePhone } = entry
  const isPubGoods = Number(entry.isPubGoods)
  return readOrder({
    orderId,
    serialNumber,
    orderStatus: Number(shippingState),
    status: orderStateText(storeOrderStatus, shippingState, wlStatus),
    pickUp: isOne(wlStatus),
    isPubGoods,
    isSentForShop: Number(entry.isSharedGoods) === 2,
    totalAmount: entry.totalAmount,
    totalVor: entry.totalVor,
    payTime: entry.payTime,
    address: addressIn({ consigneeName, consigneePhone, province: '', city: '', county: '', detailed: '' }),
    shops: [
      readShop({
        orderId,
        serialNumber,
        shipNumber: entry.shipNumber,
        lines: [
          readLine({
            productImage: entry.productImageUrl,
            productName: entry.productName,
            tags: storeTags(isPubGoods),
            groupName: entry.productDetailGroupName,
            price: entry.price,
            quantity: entry.quantity,
          }),
        ],
      }),
    ],
  })
}

/** How a franchise store sells its goods; it has a number of its own for quick sales. */
const storeTags = (isPubGoods: number) => [
  ...(isPubGoods === 6 ? ['快消'] : []),
  isPubGoods === orderKinds.greenSale ? '绿销' : '提货券',
]

/** What a franchise store has bought of a supplier, for either of them: `shopName` is the other. */
export function orderOfPurchase(purchase: PurchaseOrder): Order {
  const { orderId, serialNumber, shopId, shopName, consigneeName, consigneePhone, address } = purchase
  const orderStatus = String(purchase.shippingState) === '0' ? 0 : Number(purchase.orderStatus)
  const lines = purchase.orderDetailList ?? []
  const kindOf = (line?: PurchaseOrderLine) => kindNumbered('orderLine', line?.productType)
  return readOrder({
    orderId,
    serialNumber,
    orderStatus,
    status: purchaseStates[orderStatus],
    pickUp: isOne(purchase.wlStatus),
    isPubGoods: orderKinds.purchase,
    paymentChannel: Number(purchase.paymentChannel),
    totalAmount: Number(purchase.totalAmount) ? purchase.totalAmount : purchase.paymentAmount,
    couponAmount: purchase.purchaseDiscountAmount,
    createTime: purchase.createTime,
    payTime: purchase.payTime,
    confirmReceiptTime: purchase.confirmReceiptTime,
    shippingTime: purchase.shippingTime,
    buyerMessage: purchase.buyerMessage || purchase.buyer_message,
    address: addressIn({
      consigneeName,
      consigneePhone,
      province: '',
      city: '',
      county: '',
      detailed: address ?? '',
    }),
    shops: [
      readShop({
        orderId,
        serialNumber,
        shopId,
        shopName,
        shipNumber: purchase.shipNumber?.replaceAll(',', '#'),
        emsName: purchase.emsName,
        // Only green goods can be sent back.
        hasCases: kindOf(lines[0]) === 'green',
        lines: lines.map((line) => {
          const kind = kindOf(line)
          return readLine({
            detailId: line.orderDetailId,
            productImage: line.productImageUrl,
            productName: line.productName,
            tags: kind && [goodsKinds[kind].tag],
            groupName: line.groupName || line.productSku,
            price: line.price,
            quantity: line.quantity,
            childOrderStatus: orderStatus,
          })
        }),
      }),
    ],
  })
}

/** The goods of an after-sales case. */
export const linesOfCase = (products: AfterSaleProduct[] | null | undefined) =>
  (products ?? []).map(({ orderDetailId, productImageUrl, productDetailGroupName, ...line }) =>
    readLine({
      ...line,
      detailId: orderDetailId,
      productImage: productImageUrl,
      groupName: productDetailGroupName,
    }),
  )

/** What an after-sales case is about. */
export const orderOfCase = ({ orderNo, orderProducts, totalAmount, totalVor, wexaVor }: AfterSaleSummary) =>
  readOrder({
    serialNumber: orderNo,
    status: '退款售后',
    totalAmount,
    totalVor,
    wexaVor,
    shops: [readShop({ serialNumber: orderNo, lines: linesOfCase(orderProducts) })],
  })
