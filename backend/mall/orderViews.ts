import type { AfterSaleRecord, AfterSaleSummary } from '../../src/common/api/afterSales'
import type { OrderRecord } from '../../src/common/api/orderRecords'
import type { LogisticsTrace, MemberOrder, MemberOrderDetail } from '../../src/common/api/orders'
import { orderStates } from '../../src/common/orders/states'
import { timeText } from '../dates'
import { yuan } from '../money'
import { shopAddress } from '../records/catalogue/shops'
import type { AfterSale } from '../records/afterSales'
import {
  isUnpaid,
  keptLines,
  paidFor,
  stateTexts,
  type Order,
  type OrderLine,
  type ShopOrder,
} from '../records/order'
import { couriers, numbersOf } from '../records/parcels'
import { commissionOf } from '../records/quickSales'
import type { World } from '../records/world'
import { flag } from './goodsViews'

/** Orders and after-sales cases in the format of the responses. */

const flashSale = 3

/** In the earlier refund process, a requested refund is shown to the buyer as being on its way. */
const stateFor = (shop: ShopOrder) =>
  shop.older && shop.state === orderStates.refundAsked ? orderStates.refunding : shop.state

export const remarkOf = ({ offline }: Order) => (offline ? '线下订单' : '')

/** How lines were paid, with the field names that all responses share. */
function amounts(lines: OrderLine[]) {
  const { cash, lunvar, promotion } = paidFor(lines)
  return { totalAmount: yuan(cash), totalVor: yuan(lunvar), wexaVor: yuan(promotion) }
}
const deductions = (lines: OrderLine[]) => {
  const { coupon, discount } = paidFor(lines)
  return yuan(coupon + discount)
}
const prices = ({ kind }: ShopOrder, { price }: OrderLine) => ({
  price: yuan(price),
  ...(kind === flashSale && { vrel: yuan(price) }),
})
const hasCase = ({ lines }: ShopOrder) => lines.some((line) => line.caseNumber)

function shopOfList(world: World, order: Order, shop: ShopOrder): MemberOrder['ymOrderShopLists'][number] {
  return {
    shopId: shop.shopId,
    shopName: world.shops.byId(shop.shopId)?.name ?? '',
    orderId: shop.id,
    serialNumber: shop.serialNumber,
    shipNumber: numbersOf(shop.parcels),
    mainApplyAfterSale: flag(hasCase(shop)),
    supportRefund: flag(shop.lines.every((line) => line.goods.refundable)),
    wlStatus: flag(order.pickUp),
    remark: '',
    orderStatus: stateFor(shop),
    status: stateTexts[stateFor(shop)],
    ymOrderDetailList: shop.lines.map((line) => {
      const { totalVor, wexaVor } = amounts([line])
      return {
        orderDetailId: line.id,
        productImage: line.sku.picture,
        productName: line.goods.name,
        groupName: line.sku.name,
        ...prices(shop, line),
        quantity: line.count,
        totalVor,
        wexaVor,
        confirmReceiptTime: timeText(shop.receivedAt),
        productSupportRefund: flag(line.goods.refundable),
        afterSaleNo: line.caseNumber,
        childOrderStatus: line.state,
      }
    }),
  }
}

/** An unpaid order is one entry for all its shops; a paid order is one entry per shop. */
export function memberOrders(world: World, order: Order): MemberOrder[] {
  const entry = (shops: ShopOrder[], shop: ShopOrder): MemberOrder => ({
    orderId: shop.id,
    orderNumber: order.number,
    serialNumber: shop.serialNumber,
    orderStatus: stateFor(shop),
    wlStatus: flag(order.pickUp),
    remark: '',
    isPubGoods: shop.kind,
    paymentChannel: order.channel,
    payTime: timeText(order.paidAt),
    consigneeName: shop.address.consigneeName,
    consigneePhone: shop.address.consigneePhone,
    ...amounts(shops.flatMap(keptLines)),
    version: shop.older ? null : '2',
    ymOrderShopLists: shops.map((each) => shopOfList(world, order, each)),
  })
  return isUnpaid(order)
    ? order.shops.slice(0, 1).map((first) => entry(order.shops, first))
    : order.shops.map((shop) => entry([shop], shop))
}

export function memberOrderDetail(world: World, order: Order, shops: [ShopOrder, ...ShopOrder[]]) {
  const [first] = shops
  const place = world.shops.byId(first.shopId)
  const wlStatus = flag(order.pickUp)
  return {
    shippingState: stateFor(first),
    wlStatus,
    isPubGoods: first.kind,
    paymentChannel: order.channel,
    orderNumber: order.number,
    ...first.address,
    createTime: timeText(order.createdAt),
    payTime: timeText(order.paidAt),
    confirmReceiptTime: timeText(first.receivedAt),
    amount: order.salesman && amounts(keptLines(first)).totalAmount,
    salesmanDirectSellCommission: order.salesman && yuan(commissionOf(order)),
    buyerMessage: order.note,
    shopAddress: shopAddress(place),
    shopLatitude: place?.latitude ?? '',
    shopLongitude: place?.longitude ?? '',
    orderList: shops.map((shop) => {
      const seller = world.shops.byId(shop.shopId)
      return {
        shopId: shop.shopId,
        shopName: seller?.name ?? '',
        shopPhone: seller?.phone ?? '',
        shopAddress: shopAddress(seller),
        orderId: shop.id,
        serialNumber: shop.serialNumber,
        shipNumber: numbersOf(shop.parcels),
        emsName: shop.parcels[0]?.courier ?? '',
        mainApplyAfterSale: flag(hasCase(shop)),
        supportRefund: flag(shop.lines.every((line) => line.goods.refundable)),
        version: shop.older ? null : '2',
        isPubGoods: shop.kind,
        ...amounts(keptLines(shop)),
        couponAmount: deductions(keptLines(shop)),
        orderDetailList: shop.lines.map((line) => ({
          detailId: line.id,
          productId: line.goods.id,
          productImageUrl: line.sku.picture,
          productName: line.goods.name,
          productDetailGroupName: line.sku.name,
          ...prices(shop, line),
          quantity: line.count,
          amount: order.salesman && amounts([line]).totalAmount,
          childOrderStatus: line.state ?? stateFor(shop),
          childOrderNumber: line.number,
          productSupportRefund: flag(line.goods.refundable),
          wlStatus,
          supportRefund: flag(line.goods.refundable),
          applyAfterSale: flag(Boolean(line.caseNumber)),
          afterSaleNo: line.caseNumber,
        })),
      }
    }),
  } satisfies MemberOrderDetail
}

export function orderRecord(world: World, order: Order, shop: ShopOrder): OrderRecord {
  const seller = world.shops.byId(shop.shopId)
  const { totalAmount, wexaVor, totalVor } = amounts(keptLines(shop))
  return {
    id: shop.id,
    orderStatus: shop.state,
    shippingState: shop.state,
    wlStatus: flag(order.pickUp),
    type: shop.kind === flashSale ? 3 : 1,
    remark: remarkOf(order),
    items: shop.lines.map((line) => ({
      detailId: line.id,
      productId: line.goods.id,
      repositoryId: line.sku.id,
      productImageUrl: line.sku.picture,
      productName: line.goods.name,
      productDetailGroupName: line.sku.name,
      productdetailgroupname: line.sku.name,
      ...prices(shop, line),
      quantity: line.count,
      orderStatus: line.state ?? shop.state,
      shippingState: line.state ?? shop.state,
    })),
    totalAmount,
    wexaVor,
    total_vor: totalVor,
    couponsAmount: deductions(keptLines(shop)),
    ...shop.address,
    shopId: shop.shopId,
    shopName: seller?.name ?? '',
    shopPhone: seller?.phone ?? '',
    shopAddress: shopAddress(seller),
    orderNum: shop.serialNumber,
    serialNumber: shop.serialNumber,
    orderMainNumber: order.number,
    createTime: timeText(order.createdAt),
    confirm_receipt_time: timeText(shop.receivedAt),
    paymentChannel: order.channel,
    buyer_message: order.note,
    shipNumber: numbersOf(shop.parcels),
    emsname: shop.parcels[0]?.courier ?? '',
    version: hasCase(shop) ? '2' : null,
    shippingTime: timeText(shop.parcels[0]?.journey.at(-1)?.at),
  }
}

/**
 * Like `orderRecord`, for a franchise store's pages, which use some other field names. `vor` is what the buyer has
 * paid: vouchers, or money in a green sale. The `isPubGoods` of the lines shows which.
 */
export function storeOrderRecord(world: World, order: Order, shop: ShopOrder): OrderRecord {
  const { items, confirm_receipt_time, buyer_message, ...record } = orderRecord(world, order, shop)
  const { cash, lunvar, promotion } = paidFor(keptLines(shop))
  const lines = items.map((line) => ({ ...line, isPubGoods: shop.kind }))
  const [first] = lines
  return {
    ...record,
    totalAmount: 0,
    total_vor: undefined,
    wexaVor: undefined,
    orderStatus: shop.state,
    productName: first?.productName,
    productImageUrl: first?.productImageUrl,
    items: lines.length > 1 ? lines : lines.map((line) => ({ ...line, productName: undefined })),
    vor: yuan(cash + lunvar + promotion),
    confirmReceiptTime: confirm_receipt_time,
    buyerMessage: buyer_message,
    emsId: couriers.find(({ name }) => name === record.emsname)?.id,
  }
}

const products = (lines: OrderLine[]) =>
  lines.map((line) => ({
    orderDetailId: line.id,
    productImageUrl: line.sku.picture,
    productName: line.goods.name,
    productDetailGroupName: line.sku.name,
    price: yuan(line.price),
    quantity: line.count,
  }))

export const afterSaleSummary = (sale: AfterSale): AfterSaleSummary => ({
  id: sale.number,
  afterSaleNo: sale.number,
  afterSaleType: sale.returns ? 0 : 1,
  orderNo: sale.shop.serialNumber,
  orderProducts: products(sale.lines),
  ...amounts(sale.lines),
})

export function afterSaleRecord(world: World, sale: AfterSale): AfterSaleRecord {
  const seller = world.shops.byId(sale.shop.shopId)
  const { totalAmount } = amounts(sale.lines)
  return {
    status: sale.state,
    afterSaleType: sale.returns ? 0 : 1,
    applyTime: timeText(sale.appliedAt),
    refundTime: timeText(sale.refundedAt),
    actualRefundAmount: totalAmount,
    afterSaleReasons: sale.reason,
    statusReason: sale.answer,
    credentials: sale.pictures,
    afterSaleDetails: sale.details,
    shopName: seller?.name ?? '',
    shopPhone: seller?.phone ?? '',
    deliveryAddr: shopAddress(seller),
    deliveryNo: sale.parcel?.number ?? '',
    totalAmount,
    refundGoodsExamineTime: sale.returns ? timeText(sale.examinedAt) : '',
    refundExamineTime: sale.returns ? '' : timeText(sale.examinedAt),
    orderProducts: products(sale.lines),
  }
}

/** Tracking data of a parcel to a buyer, or of a returned one. */
export function trace({ orders, afterSales }: World, number: string): LogisticsTrace | undefined {
  const parcel = orders.all
    .flatMap(({ shops }) => shops.flatMap(({ parcels }) => parcels))
    .find((each) => each.number === number)
  if (parcel?.journey.length)
    return {
      expName: parcel.courier,
      expPhone: parcel.phone,
      number,
      list: parcel.journey.map(({ at, text }) => ({ time: timeText(at), status: text })),
    }
  const back = afterSales.all.find((sale) => sale.parcel?.number === number)?.parcel
  return (
    back && {
      expName: back.courier,
      expPhone: '95338',
      number,
      list: [{ time: timeText(back.at), status: '寄件人已下单，等待快递员揽收' }],
    }
  )
}
