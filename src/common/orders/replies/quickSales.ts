import type {
  Addressee,
  QuickOrderDetail,
  QuickSale,
  SalesmanPurchase,
  StorePurchase,
  StorePurchaseDetail,
} from '../../api/quickSales'
import { decimalMath } from '../../decimal'
import { orderKinds } from '../order'
import { orderStateText, type CodeTable } from '../states'
import { readLine, readOrder, readShop } from './read'

type Reply = Partial<QuickSale & QuickOrderDetail & SalesmanPurchase & StorePurchase & StorePurchaseDetail>

/** The address of a quick sale as text. */
export const placeOfAddressee = (to: Partial<Addressee>, between = ' ') =>
  [to.addresseeProvince, to.addresseeCity, to.addresseeDistrict, to.addresseeDetailedAddress]
    .filter(Boolean)
    .join(between)

/** A quick sale, or the purchase that follows it, from any of their responses. `states` are the texts of the page. */
export function orderOfQuickSale(reply: Reply, states: CodeTable) {
  const { distributionMode, orderStatus, totalAmount = 0, actualAmount = totalAmount } = reply
  return readOrder({
    orderId: reply.orderId ?? reply.id,
    orderNumber: reply.mainOrderNumber,
    serialNumber: reply.orderNumber,
    orderStatus: Number(orderStatus),
    status: orderStateText(states, orderStatus ?? '', distributionMode),
    pickUp: distributionMode === 1,
    isPubGoods: orderKinds.quickSale,
    paymentChannel: Number(reply.paymentChannel),
    totalAmount: actualAmount,
    couponAmount: decimalMath.subtract(totalAmount, actualAmount),
    createTime: reply.createdTime,
    payTime: reply.payTime,
    shippingTime: reply.deliveryTime,
    confirmReceiptTime: reply.confirmReceiptTime,
    address: {
      consigneeName: reply.addresseeName ?? '',
      consigneePhone: reply.addresseePhone ?? '',
      province: '',
      city: '',
      county: '',
      detailed: placeOfAddressee(reply),
    },
    shops: [
      readShop({
        shopId: reply.shopId,
        shopName: reply.shopName || reply.supplierName,
        shipNumber: reply.courierNumber,
        lines: [
          readLine({
            productId: reply.productId,
            repositoryId: reply.repositoryId,
            productImage: reply.productImageUrl,
            productName: reply.productName,
            groupName: reply.productDetailGroupName || reply.repositoryName,
            price: reply.productSellPrice || reply.productPrice,
            quantity: reply.productQuantity,
          }),
        ],
      }),
    ],
  })
}

declare module '../../stored' {
  interface Stored {
    /** Data of the order that a store is about to pay, including the number used for payment. */
    salePersonConfirmOrderData: StorePurchase
  }
}
