import type { PurchaseOrder, PurchaseOrderLine } from '../../api/purchaseOrders'
import { goodsKinds, kindNumbered } from '../../goods/goodsKinds'
import { orderKinds } from '../order'
import { joinedParcelNumbers } from '../parcelNumbers'
import { orderStates, purchaseStates } from '../states'
import { addressIn, readLine, readOrder, readShop } from './read'

export type PurchasedOrder = ReturnType<typeof orderOfPurchase>

/** `shippingState` only says whether the purchase is paid. */
export const purchaseState = ({ shippingState, orderStatus }: PurchaseOrder) =>
  shippingState === 0 ? orderStates.toPay : orderStatus

/** A franchise store's purchase. `shopName` is the supplier for the store, and the store for the supplier. */
export function orderOfPurchase(purchase: PurchaseOrder) {
  const { orderId, serialNumber, shopId, shopName, consigneeName, consigneePhone, address } = purchase
  const orderStatus = purchaseState(purchase)
  const lines = purchase.orderDetailList ?? []
  const kindOf = (line?: PurchaseOrderLine) =>
    line?.isPubGoods === 1 ? 'voucher' : kindNumbered('orderLine', line?.productType ?? purchase.productType)
  return readOrder({
    orderId,
    serialNumber,
    orderStatus,
    status: purchaseStates[orderStatus],
    pickUp: purchase.wlStatus === 1,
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
        shipNumber: joinedParcelNumbers(purchase.shipNumber),
        emsName: purchase.emsName,
        // Only green goods can be returned.
        hasCases: kindOf(lines[0]) === 'green',
        mainApplyAfterSale: Boolean(purchase.afterSaleNo),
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
