import type { ListPage, PagingByNo } from '../reply'
import type { AfterSaleType } from './afterSales'
import { json, withLoading, mall, post, postOnce } from './endpoint'
import type { Yuan } from './goods'
import { openPaths } from './openPaths'

/** A franchise store's purchase from a supplier, as returned to both. Lists omit many fields. */
export interface PurchaseOrder {
  orderId: string
  serialNumber: string
  /** The other party: the supplier for the store, the store for the supplier. */
  shopId?: string
  shopName?: string | null
  orderStatus: number
  /** 0 until paid. */
  shippingState?: number
  /** 0 parcel, 1 pick-up. */
  wlStatus?: number
  /** The type of the goods when the lines do not contain it. */
  productType?: number
  orderDetailList: PurchaseOrderLine[] | null
  consigneeName: string
  consigneePhone: string
  /** The full address in one line. */
  address?: string
  createTime?: string
  totalAmount: Yuan
  paymentAmount?: Yuan
  /** The amount of the store's discount, and the share of the price left to pay, such as 0.95. */
  purchaseDiscountAmount?: Yuan
  purchaseDiscountRatio?: Yuan
  postFee?: Yuan
  paymentChannel?: number
  payTime?: string
  shippingTime?: string
  confirmReceiptTime?: string
  /** Several numbers are joined by "#", in older orders by commas. */
  shipNumber?: string | null
  /** The courier. */
  emsName?: string | null
  buyerMessage?: string | null
  buyer_message?: string | null
  /** The latest after-sales case, even if it was refused. */
  afterSaleNo?: string | null
}

export interface PurchaseOrderLine {
  orderDetailId: string
  productImageUrl: string
  productName: string
  /** 1 voucher goods, 2 green-sale goods, 5 quick-sale goods. */
  productType?: number
  /** 1 voucher goods. Sent only to the store's order page, sometimes without `productType`. */
  isPubGoods?: number
  groupName?: string
  productSku?: string
  price: Yuan
  quantity: number
}

/** The after-sales case of a store's green-sale purchase. */
export interface GreenAfterSale {
  afterSaleNo: string
  orderId: string
  status: number
  afterSaleType: AfterSaleType
  createTime: string
  refundAmount: Yuan
  reason: string
  /** The mall's reason. */
  statusReason?: string | null
  /** Picture URLs, joined by commas. */
  voucher?: string | null
  reasonDescribe: string
  supplierName: string
  totalAmount: Yuan
  /** The return address. */
  consigneeName: string
  consigneePhone: string
  consigneeAddr: string
  /** Tracking number of the return parcel. */
  deliveryNo?: string | null
}

/** A request for after-sales service for such a purchase. */
export interface GreenApplication {
  afterSaleType: AfterSaleType
  /** Picture URLs. */
  afterSaleCredentials: string[]
  details: string
  /** The order's serial number. */
  orderNo: string
  reason: string
}

export const purchaseOrdersApi = {
  appPurchaseOrderList: post<
    ListPage<PurchaseOrder>,
    PagingByNo & { shippingState: string; options: string }
  >('/api/appAchievement/appPurchaseOrderList', json),
  /** The request body is the bare order id, without quotation marks. */
  appPurchaseOrderDetail: post<PurchaseOrder | null, string>(
    '/api/appAchievement/appPurchaseOrderDetail',
    json,
  ),

  applyGreenAfterSale: postOnce<null, GreenApplication>('/api/green-sales/apply-sale', {
    ...json,
    showLoading: true,
  }),
  queryGreenAfterSale: post<GreenAfterSale | null, { serialNumber: string }>(
    '/api/green-sales-after-sales/detail',
    json,
  ),
  cancelGreenAfterSale: post<null, { afterSaleNo: string }>('/api/green-sales/cancel', {
    ...json,
    showLoading: true,
  }),
  /** Status 5: the return parcel has been sent. */
  updateGreenAfterSale: mall<
    null,
    { afterSaleNo: string; status: 5; deliveryName: string; deliveryNo: string }
  >(openPaths.orders.updateGreenAfterSale, { ...json, ...withLoading }),
}
