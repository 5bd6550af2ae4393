/*
 * Shapes quick sales, and the purchases stores make to follow them, into responses. `saleOf` gives
 * the list entry and `detailOf` the full view; both take the single shop part and line from
 * `onlyLine`, so they suit orders with one line. `storePurchase` receives its parts already
 * picked. All three translate the state with `stateOf`, and the small builders are spread into the
 * results, so their key names are response fields.
 */
import type { OrderAddress } from '../../src/common/api/address'
import type {
  Addressee,
  QuickGoods,
  QuickOrderDetail,
  QuickSale,
  StorePurchase,
} from '../../src/common/api/quickSales'
import { orderStates } from '../../src/common/orders/states'
import { timeText } from '../dates'
import { yuanNumber } from '../money'
import { paidFor, priceOf, type Order, type OrderLine, type ShopOrder } from '../records/order'
import { numbersOf } from '../records/parcels'
import { onlyLine, type QuickPurchase } from '../records/quickSales'
import type { Call } from '../servers'

/** Quick sales and the purchases that follow them, in the format of the responses. */

const turnedDown = 7

/** Quick sales have fewer states than other orders. */
export function stateOf({ cancelled }: Order, { state }: ShopOrder) {
  // Being cancelled is a flag on the order, not a state of the shop's part, so it has to be tested
  // before the state is read.
  if (cancelled) return turnedDown
  // An order waiting for confirmation is shown as waiting for shipment, and below, a received one
  // as evaluated. Other states pass unchanged.
  if (state === orderStates.toConfirm) return orderStates.toShip
  return state === orderStates.received ? orderStates.evaluated : state
}

export const goodsIn = (line: OrderLine): QuickGoods => ({
  productImageUrl: line.sku.picture,
  productName: line.goods.name,
  productDetailGroupName: line.sku.name,
  productSellPrice: yuanNumber(line.price),
  productQuantity: line.count,
})
export const addresseeOf = (address: OrderAddress): Addressee => ({
  addresseeName: address.consigneeName,
  addresseePhone: address.consigneePhone,
  addresseeProvince: address.province,
  addresseeCity: address.city,
  addresseeDistrict: address.county,
  addresseeDetailedAddress: address.detailed,
})
/**
 * If the shop is not found, its id is kept and the name is empty.
 */
export const shopOf = (c: Call, shopId: string) => ({
  shopId,
  shopName: c.var.world.shops.byId(shopId)?.name ?? '',
})

export function saleOf(c: Call, order: Order): QuickSale {
  const { shop, line } = onlyLine(order)
  // `id` and `orderNumber` identify the shop's part, and `mainOrderNumber` the whole order.
  // Further down, `totalAmount` is the line's price and `actualAmount` the cash paid for it, so
  // vouchers make them differ. Empty parcel numbers become undefined, which leaves the key out of
  // the JSON.
  return {
    id: shop.id,
    orderNumber: shop.serialNumber,
    mainOrderNumber: order.number,
    orderStatus: stateOf(order, shop),
    ...shopOf(c, shop.shopId),
    ...goodsIn(line),
    distributionMode: order.pickUp ? 1 : 0,
    userName: order.buyer.nickname,
    userPhone: order.buyer.phone,
    totalAmount: yuanNumber(priceOf(line)),
    actualAmount: yuanNumber(paidFor([line]).cash),
    courierNumber: numbersOf(shop.parcels) || undefined,
    addresseePhone: shop.address.consigneePhone,
  }
}

export function detailOf(c: Call, order: Order): QuickOrderDetail {
  const { shop, line } = onlyLine(order)
  // `paymentChannel` stays 0 until the order is paid. `order.channel` alone would not do, because
  // it is already set when a payment is merely started.
  return {
    orderNumber: shop.serialNumber,
    orderStatus: stateOf(order, shop),
    distributionMode: order.pickUp ? 1 : 0,
    ...addresseeOf(shop.address),
    ...shopOf(c, shop.shopId),
    ...goodsIn(line),
    totalAmount: yuanNumber(priceOf(line)),
    actualAmount: yuanNumber(paidFor([line]).cash),
    paymentChannel: order.paidAt ? order.channel : 0,
    payTime: timeText(order.paidAt),
    confirmReceiptTime: timeText(shop.receivedAt),
    remark: order.note,
  }
}

/**
 * `made` is the shop's part of the purchase, and `order` the purchase itself. Whether the minimum
 * was met is read from the freight: a purchase with freight 0 gets 1, and one that was charged
 * freight gets 0. Without a salesman, both of his fields are empty strings.
 */
export const storePurchase = (c: Call, { order, made, line }: QuickPurchase): StorePurchase => ({
  orderId: made.id,
  orderNumber: made.serialNumber,
  mainOrderNumber: order.number,
  orderStatus: stateOf(order, made),
  isSatisfyMinimum: order.freight ? 0 : 1,
  distributionMode: 0,
  supplierName: shopOf(c, made.shopId).shopName,
  productImageUrl: line.sku.picture,
  productName: line.goods.name,
  repositoryName: line.sku.name,
  productPrice: yuanNumber(line.price),
  repositoryId: line.sku.id,
  productId: line.goods.id,
  productQuantity: line.count,
  remark: order.note,
  totalAmount: yuanNumber(priceOf(line)),
  actualAmount: yuanNumber(paidFor([line]).cash),
  freight: yuanNumber(order.freight),
  paymentChannel: order.paidAt ? order.channel : 0,
  salesmanId: order.salesman?.userId ?? '',
  salesmanName: order.salesman?.nickname ?? '',
  addresseeName: made.address.consigneeName,
  addresseePhone: made.address.consigneePhone,
  createdTime: timeText(order.createdAt),
  courierNumber: numbersOf(made.parcels) || undefined,
})
