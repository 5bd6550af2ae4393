import type { MemberOrder, MemberOrderDetail, MemberOrderShop } from '../../api/orders'
import { sumOf } from '../order'
import { orderStates, orderStateText, pickupOrderStatus, userOrderStatus } from '../states'
import { addressIn, isOffline, flagIn, priceIn, readLine, readOrder, readShop, withDiscount } from './read'

/** An entry of the buyer's order list. */
export function orderOfList(entry: MemberOrder) {
  const { orderStatus, serialNumber, ymOrderShopLists } = entry
  // A paid order has one entry per shop.
  const isShown = (shop: MemberOrderShop) =>
    orderStatus === orderStates.toPay ||
    !serialNumber ||
    !shop.serialNumber ||
    shop.serialNumber === serialNumber
  return withDiscount(readEntry(entry, (ymOrderShopLists ?? []).filter(isShown)))
}

function readEntry(entry: MemberOrder, shops: MemberOrderShop[]) {
  const [orderStatus, isPubGoods] = [entry.orderStatus, entry.isPubGoods]
  const isUnpaid = orderStatus === orderStates.toPay
  const lines = shops.flatMap((shop) => shop.ymOrderDetailList ?? [])
  return readOrder({
    orderId: entry.orderId,
    orderNumber: entry.orderNumber,
    serialNumber: entry.serialNumber,
    orderStatus,
    status: statusIn(entry, shops[0]),
    pickUp: entry.wlStatus === 1,
    isPubGoods,
    paymentChannel: entry.paymentChannel,
    totalAmount: entry.totalAmount,
    // Before payment, only the lines contain these amounts.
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
        mainApplyAfterSale: shop.mainApplyAfterSale === 1,
        supportRefund: shop.supportRefund === 1,
        hasCases: Boolean(entry.version),
        lines: (shop.ymOrderDetailList ?? []).map((line) =>
          readLine({
            detailId: line.orderDetailId,
            productImage: line.productImage,
            productName: line.productName,
            groupName: line.groupName,
            price: priceIn(isPubGoods, line),
            quantity: line.quantity,
            childOrderStatus: line.childOrderStatus ?? shop.orderStatus,
            pickUp: shop.wlStatus === 1,
            productSupportRefund: flagIn(line.productSupportRefund),
            applyAfterSale: Boolean(line.afterSaleNo),
            afterSaleNo: line.afterSaleNo,
          }),
        ),
      }),
    ),
  })
}

/** For paid orders, the shop's part has the state's text. */
function statusIn({ orderStatus }: MemberOrder, shop: MemberOrderShop | undefined) {
  const text = orderStateText(userOrderStatus, orderStatus, shop?.wlStatus) ?? ''
  return orderStatus === orderStates.toPay || text === '待自提' ? text : shop?.status || text
}

/** An entry in the list of quick sales that buyers collect at a store. */
export function orderOfQuickMarket(entry: MemberOrder, tag: string) {
  const order = readEntry(entry, (entry.ymOrderShopLists ?? []).slice(0, 1))
  const [line] = entry.ymOrderShopLists?.[0]?.ymOrderDetailList ?? []
  const { consigneeName = '', consigneePhone = '' } = entry
  return {
    ...order,
    serialNumber: line?.serialNumber || order.serialNumber,
    status: orderStateText(pickupOrderStatus, line?.orderStatus ?? order.orderStatus) ?? '--',
    payTime: entry.payTime ?? '',
    address: addressIn({ consigneeName, consigneePhone, province: '', city: '', county: '', detailed: '' }),
    shops: order.shops.map((shop) => ({
      ...shop,
      lines: shop.lines.map((line) => ({ ...line, tags: [tag] })),
    })),
  }
}

/** The order on the buyer's order page. `isPubGoods` is the kind with which it was requested. */
export function orderOfDetail(detail: MemberOrderDetail, isPubGoods = detail.isPubGoods) {
  const orderStatus = detail.shippingState
  // An unpaid order may contain several shops. A paid one shows only the first: the others are separate entries in the
  // list.
  const shops = (detail.orderList ?? []).slice(0, orderStatus === orderStates.toPay ? undefined : 1)
  return readOrder({
    orderId: shops[0]?.orderId,
    orderNumber: detail.orderNumber,
    serialNumber: shops[0]?.serialNumber,
    orderStatus,
    pickUp: detail.wlStatus === 1,
    isPubGoods,
    paymentChannel: detail.paymentChannel,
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
        mainApplyAfterSale: shop.mainApplyAfterSale === 1,
        supportRefund: shop.supportRefund === 1,
        hasCases: Boolean(shop.version),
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
            pickUp: line.wlStatus === 1,
            productSupportRefund: flagIn(line.productSupportRefund),
            applyAfterSale: line.applyAfterSale === 1,
            afterSaleNo: line.afterSaleNo,
          }),
        ),
      }),
    ),
  })
}
