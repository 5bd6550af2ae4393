/*
 * Turns stored purchases and after-sales cases into response objects. `purchaseEntry` builds the
 * short form, and `purchaseRecord` spreads it and adds delivery, discount and payment details, so
 * a change to the entry appears in both. The caller passes the other party's name, because the
 * same records are shown to stores and suppliers. `greenAfterSale` stands apart and looks up the
 * supplier itself.
 */
import type { GreenAfterSale, PurchaseOrder } from '../../src/common/api/purchaseOrders'
import { placeOf } from '../../src/common/orders/order'
import { timeText } from '../dates'
import { yuan } from '../money'
import type { AfterSale } from '../records/afterSales'
import { supplyKind } from '../records/catalogue/goods'
import { shopAddress } from '../records/catalogue/shops'
import { paidFor, priceOf, type Order, type ShopOrder } from '../records/order'
import { numbersOf } from '../records/parcels'
import type { World } from '../records/world'

/** Purchases of franchise stores in the format of the responses to both sides. */

/** Codes for kinds of purchases. */
const kindCodes = { voucher: 1, green: 2, quick: 5 }

/**
 * The first line decides for the whole part. Without lines the result is undefined.
 */
export const kindOfPurchase = ({ lines: [first] }: ShopOrder) => first && supplyKind(first.goods)

/** A list entry. `shopName` is the other party's. */
export function purchaseEntry(order: Order, shop: ShopOrder, shopName = ''): PurchaseOrder {
  // These three amounts and the freight make up `totalAmount`: cash 80, `lunvar` 15, `promotion` 5
  // and freight 10 give 110.
  const { cash, lunvar, promotion } = paidFor(shop.lines)
  return {
    orderId: shop.id,
    serialNumber: shop.serialNumber,
    shopId: shop.shopId,
    shopName,
    orderStatus: shop.state,
    shippingState: shop.state,
    orderDetailList: shop.lines.map((line) => {
      // Goods without a supply kind get no code, as `&&` stops before the table is read.
      const kind = supplyKind(line.goods)
      return {
        orderDetailId: line.id,
        productImageUrl: line.sku.picture,
        productName: line.goods.name,
        productType: kind && kindCodes[kind],
        groupName: line.sku.name,
        price: yuan(line.price),
        quantity: line.count,
      }
    }),
    consigneeName: shop.address.consigneeName,
    consigneePhone: shop.address.consigneePhone,
    createTime: timeText(order.createdAt),
    totalAmount: yuan(cash + lunvar + promotion + order.freight),
    shipNumber: numbersOf(shop.parcels),
    afterSaleNo: shop.lines[0]?.caseNumber,
  }
}

/** The full order. */
export function purchaseRecord(order: Order, shop: ShopOrder, shopName = ''): PurchaseOrder {
  // The ratio is the share left after the discount: 20 off a price of 200 gives the text "0.90".
  // Without a discount it is the number 0, and the division is skipped.
  const { discount } = paidFor(shop.lines)
  const price = shop.lines.reduce((sum, line) => sum + priceOf(line), 0)
  // The courier and the shipping time come from the first parcel alone, the time from the last
  // entry of its journey, whereas `shipNumber` in the entry is built from all parcels.
  return {
    ...purchaseEntry(order, shop, shopName),
    wlStatus: order.pickUp ? 1 : 0,
    address: placeOf(shop.address),
    purchaseDiscountAmount: yuan(discount),
    purchaseDiscountRatio: discount ? (1 - discount / price).toFixed(2) : 0,
    postFee: yuan(order.freight),
    paymentChannel: order.channel,
    payTime: timeText(order.paidAt),
    shippingTime: timeText(shop.parcels[0]?.journey.at(-1)?.at),
    confirmReceiptTime: timeText(shop.receivedAt),
    emsName: shop.parcels[0]?.courier ?? '',
    buyerMessage: order.note,
  }
}

/** 0 in review, 1 waiting for the refund, 2 refused, 3 refunded, 4 withdrawn, 5 goods on their way back. */
const caseCodes: Record<AfterSale['state'], number> = {
  0: 0,
  1: 2,
  3: 0,
  4: 1,
  5: 5,
  6: 1,
  7: 2,
  8: 0,
  9: 1,
  10: 4,
  11: 4,
  12: 3,
}

/**
 * Several states share a code: 4, 6 and 9 are all reported as 1.
 */
export function greenAfterSale(world: World, sale: AfterSale): GreenAfterSale {
  // The consignee fields are filled with the supplier's data, since returned goods travel to the
  // supplier. They must not be taken from the purchase's own address.
  const supplier = world.shops.byId(sale.shop.shopId)
  // Only the cash part is shown, as refund and as total: for 80 in cash and 20 in vouchers, both
  // read 80.
  const paid = yuan(paidFor(sale.lines).cash)
  return {
    afterSaleNo: sale.number,
    orderId: sale.shop.id,
    status: caseCodes[sale.state],
    afterSaleType: sale.returns ? 0 : 1,
    createTime: timeText(sale.appliedAt),
    refundAmount: paid,
    reason: sale.reason,
    statusReason: sale.answer,
    voucher: sale.pictures.join(','),
    reasonDescribe: sale.details,
    supplierName: supplier?.name ?? '',
    totalAmount: paid,
    consigneeName: supplier?.realName ?? '',
    consigneePhone: supplier?.phone ?? '',
    consigneeAddr: shopAddress(supplier),
    deliveryNo: sale.parcel?.number,
  }
}
