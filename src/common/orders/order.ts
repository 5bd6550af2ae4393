import type { OrderAddress } from '../api/address'
import type { Yuan } from '../api/goods'
import type { OrderRecord } from '../api/orderRecords'
import type { MemberOrder, MemberOrderDetail, MemberOrderShop } from '../api/orders'
import { decimalMath } from '../decimal'
import { regionText } from '../regionText'
import { orderStateText, userOrderStatus } from './states'

/**
 * An order as the app's pages know it, whichever reply it came with: each reply names the same things differently
 * and writes codes now as numbers, now as texts. Its names are those of the replies.
 */
export interface Order extends Amounts {
  /** Of a paid order, the id of its one shop's part. */
  orderId: string
  /** By which it is paid. */
  orderNumber: string
  serialNumber: string
  orderStatus: number
  /** The same in words, as a list tells it. */
  status: string
  /** The buyer fetches the goods at the shop. */
  pickUp: boolean
  /** 0 ordinary, 1 service centre, 3 flash sale, 7 green sale, 8 quick sale. */
  isPubGoods: number
  paymentChannel: number
  createTime: string
  /** Empty before the goods have come. */
  confirmReceiptTime: string
  buyerMessage: string
  /** Where the goods go. Lists do not tell. */
  address?: OrderAddress
  shops: ShopOrder[]
}

export interface Amounts {
  /** Paid with money. */
  totalAmount: Yuan
  /** Paid with vouchers of the two kinds. */
  totalVor: Yuan
  wexaVor: Yuan
  couponAmount: Yuan
}

/** The part of an order that one shop sends. */
export interface ShopOrder {
  orderId: string
  serialNumber: string
  shopId: string
  shopName: string
  shopPhone: string
  shopAddress: string
  orderStatus: number
  pickUp: boolean
  /** Made at the shop's counter. */
  offline: boolean
  /** Several are joined by "#". */
  shipNumber: string
  /** The courier. */
  emsName: string
  /** There is an after-sales case. */
  mainApplyAfterSale: boolean
  supportRefund: boolean
  /** Refunds go through after-sales cases; an older order asks for them directly. */
  hasCases: boolean
  lines: OrderLine[]
}

export interface OrderLine {
  detailId: string
  productId: string
  productImage: string
  productName: string
  groupName: string
  /** Of a piece; of a flash sale, what it cost there. */
  price: Yuan
  quantity: number
  childOrderStatus: number
  childOrderNumber: string
  pickUp: boolean
  /** It can be sent back within seven days. */
  productSupportRefund: boolean
  applyAfterSale: boolean
  /** Of its after-sales case. */
  afterSaleNo: string
}

const flashSale = 3
const isOne = (code: unknown) => String(code) === '1'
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

export const sumOf = (values: (Yuan | null | undefined)[]) =>
  values.reduce<string>((sum, value) => decimalMath.add(sum, value), '0')

/** An entry of the member's list. */
export function orderOfList(entry: MemberOrder): Order {
  const { isPubGoods, version } = entry
  const isUnpaid = entry.orderStatus === 0
  // A paid order goes its own way in each shop, and this is the way in one of them.
  const shops = entry.ymOrderShopLists.filter((shop) => isUnpaid || shop.serialNumber === entry.serialNumber)
  const lines = shops.flatMap((shop) => shop.ymOrderDetailList)
  return {
    orderId: entry.orderId,
    orderNumber: entry.orderNumber,
    serialNumber: entry.serialNumber,
    orderStatus: entry.orderStatus,
    status: statusIn(entry, shops[0]),
    pickUp: isOne(entry.wlStatus),
    isPubGoods,
    paymentChannel: Number(entry.paymentChannel),
    totalAmount: entry.totalAmount,
    // Before payment only the lines know them.
    totalVor: isUnpaid ? sumOf(lines.map((line) => line.totalVor)) : entry.totalVor,
    wexaVor: isUnpaid ? sumOf(lines.map((line) => line.wexaVor)) : entry.wexaVor,
    couponAmount: 0,
    createTime: '',
    confirmReceiptTime: lines[0]?.confirmReceiptTime ?? '',
    buyerMessage: '',
    shops: shops.map((shop) => ({
      orderId: shop.orderId,
      serialNumber: shop.serialNumber,
      shopId: shop.shopId,
      shopName: shop.shopName,
      shopPhone: '',
      shopAddress: '',
      orderStatus: shop.orderStatus,
      pickUp: isOne(isUnpaid ? entry.wlStatus : shop.wlStatus),
      offline: (isUnpaid ? entry.remark : shop.remark) === '线下订单',
      shipNumber: shop.shipNumber,
      emsName: '',
      mainApplyAfterSale: isOne(shop.mainApplyAfterSale),
      supportRefund: isOne(shop.supportRefund),
      hasCases: Boolean(version),
      lines: shop.ymOrderDetailList.map((line) => ({
        detailId: line.orderDetailId,
        productId: '',
        productImage: line.productImage,
        productName: line.productName,
        groupName: line.groupName,
        price: (isPubGoods === flashSale && line.vrel) || line.price,
        quantity: line.quantity,
        childOrderStatus: shop.orderStatus,
        childOrderNumber: '',
        pickUp: isOne(shop.wlStatus),
        productSupportRefund: isOne(line.productSupportRefund),
        applyAfterSale: Boolean(line.afterSaleNo),
        afterSaleNo: line.afterSaleNo ?? '',
      })),
    })),
  }
}

/** A paid order's shop tells how far it is. */
function statusIn({ orderStatus }: MemberOrder, shop: MemberOrderShop | undefined) {
  const text = orderStateText(userOrderStatus, orderStatus, shop?.wlStatus) ?? ''
  return orderStatus === 0 || text === '待自提' ? text : shop?.status || text
}

/** The order on its own page; `isPubGoods` is the kind by which it was asked for. */
export function orderOfDetail(detail: MemberOrderDetail, isPubGoods = detail.isPubGoods): Order {
  const { orderList, shippingState, orderNumber } = detail
  const pickUp = isOne(detail.wlStatus)
  return {
    orderId: orderList[0]?.orderId ?? '',
    orderNumber,
    serialNumber: orderList[0]?.serialNumber ?? '',
    orderStatus: Number(shippingState),
    status: '',
    pickUp,
    isPubGoods,
    paymentChannel: Number(detail.paymentChannel),
    totalAmount: sumOf(orderList.map((shop) => shop.totalAmount)),
    totalVor: sumOf(orderList.map((shop) => shop.totalVor)),
    wexaVor: sumOf(orderList.map((shop) => shop.wexaVor)),
    couponAmount: sumOf(orderList.map((shop) => shop.couponAmount)),
    createTime: detail.createTime,
    confirmReceiptTime: detail.confirmReceiptTime ?? '',
    buyerMessage: detail.buyerMessage ?? '',
    address: addressIn(detail),
    shops: orderList.map((shop) => ({
      orderId: shop.orderId,
      serialNumber: shop.serialNumber,
      shopId: shop.shopId,
      shopName: shop.shopName,
      shopPhone: shop.shopPhone,
      shopAddress: shop.shopAddress,
      orderStatus: Number(shippingState),
      pickUp,
      offline: false,
      shipNumber: shop.shipNumber ?? '',
      emsName: shop.emsName ?? '',
      mainApplyAfterSale: isOne(shop.mainApplyAfterSale),
      supportRefund: isOne(shop.supportRefund),
      hasCases: Boolean(shop.version),
      lines: shop.orderDetailList.map((line) => ({
        detailId: line.detailId,
        productId: line.productId,
        productImage: line.productImageUrl,
        productName: line.productName,
        groupName: line.productDetailGroupName,
        price: (isPubGoods === flashSale && line.vrel) || line.price,
        quantity: line.quantity,
        childOrderStatus: line.childOrderStatus,
        childOrderNumber: line.childOrderNumber,
        pickUp: isOne(line.wlStatus),
        productSupportRefund: isOne(line.productSupportRefund),
        applyAfterSale: isOne(line.applyAfterSale),
        afterSaleNo: line.afterSaleNo ?? '',
      })),
    })),
  }
}

/** A shop's order as the shop has it; `isPubGoods` is the kind by which it was asked for. */
export function orderOfRecord(record: OrderRecord, isPubGoods: number): Order {
  const pickUp = isOne(record.wlStatus)
  const { id: orderId, orderStatus, serialNumber, shopId, shopName, shopPhone, shopAddress } = record
  return {
    orderId,
    orderNumber: record.orderMainNumber,
    serialNumber: record.orderNum || serialNumber,
    orderStatus,
    status: '',
    pickUp,
    isPubGoods,
    paymentChannel: Number(record.paymentChannel),
    totalAmount: record.totalAmount,
    totalVor: record.total_vor,
    wexaVor: record.wexaVor,
    couponAmount: record.couponsAmount,
    createTime: record.createTime,
    confirmReceiptTime: record.confirm_receipt_time ?? '',
    buyerMessage: record.buyer_message ?? '',
    address: addressIn(record),
    shops: [
      {
        orderId,
        serialNumber,
        shopId,
        shopName,
        shopPhone,
        shopAddress,
        orderStatus,
        pickUp,
        offline: record.remark === '线下订单',
        shipNumber: record.shipNumber ?? '',
        emsName: record.emsname ?? '',
        mainApplyAfterSale: false,
        supportRefund: false,
        hasCases: false,
        lines: record.items.map((line) => ({
          detailId: line.detailId,
          productId: line.productId,
          productImage: line.productImageUrl,
          productName: line.productName,
          groupName: line.productDetailGroupName ?? line.productdetailgroupname,
          price: (isPubGoods === flashSale && line.vrel) || line.price,
          quantity: line.quantity,
          childOrderStatus: line.orderStatus,
          childOrderNumber: '',
          pickUp,
          productSupportRefund: false,
          applyAfterSale: false,
          afterSaleNo: '',
        })),
      },
    ],
  }
}

/** An address in one line. */
export const placeOf = (address: OrderAddress) => regionText(address) + address.detailed

/** What pick-up vouchers have paid: an order takes those of one kind. */
export const vouchersOf = ({ wexaVor, totalVor }: Amounts) => (Number(wexaVor) ? wexaVor : totalVor)

/** The price of the goods, however it was met. */
export const priceOf = ({ totalAmount, totalVor, wexaVor, couponAmount }: Amounts) =>
  decimalMath.round(sumOf([totalAmount, totalVor, wexaVor, couponAmount]))
