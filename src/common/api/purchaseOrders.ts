import type { ListPage, PagingByNo } from '../reply'
import type { AfterSaleType } from './afterSales'
import { json, withLoading, mall, post, postOnce } from './endpoint'
import type { Yuan } from './goods'

/** What a franchise store has bought of a supplier. Both read it; lists leave out much of it. */
export interface PurchaseOrder {
  orderId: string
  serialNumber: string
  /** Of the supplier for the store, of the store for the supplier. */
  shopId?: string
  shopName?: string | null
  orderStatus: number
  /** 0 as long as it is not paid. */
  shippingState?: number
  /** 0 by parcel, 1 to be fetched. */
  wlStatus?: number
  /** Of its goods, where their lines do not tell. */
  productType?: number
  orderDetailList: PurchaseOrderLine[] | null
  consigneeName: string
  consigneePhone: string
  /** In one line. */
  address?: string
  createTime?: string
  totalAmount: Yuan
  paymentAmount?: Yuan
  /** What the store's discount has taken off, and the part of the price that is left: 0.95. */
  purchaseDiscountAmount?: Yuan
  purchaseDiscountRatio?: Yuan
  postFee?: Yuan
  paymentChannel?: number
  payTime?: string
  shippingTime?: string
  confirmReceiptTime?: string
  /** Several are joined by "#", of older orders by ",". */
  shipNumber?: string | null
  /** The courier. */
  emsName?: string | null
  buyerMessage?: string | null
  buyer_message?: string | null
  /** Of its last after-sales case, also once that has been refused. */
  afterSaleNo?: string | null
}

export interface PurchaseOrderLine {
  orderDetailId: string
  productImageUrl: string
  productName: string
  /** 1 voucher goods, 2 green goods, 5 goods of the quick sale. */
  productType?: number
  /** 1 voucher goods. Only the store's own page of an order has it, and may have it alone. */
  isPubGoods?: number
  groupName?: string
  productSku?: string
  price: Yuan
  quantity: number
}

/** The after-sales case of green goods that a store has bought. */
export interface GreenAfterSale {
  afterSaleNo: string
  orderId: string
  status: number
  afterSaleType: AfterSaleType
  createTime: string
  refundAmount: Yuan
  reason: string
  /** What the mall said. */
  statusReason?: string | null
  /** Addresses of pictures, joined by ",". */
  voucher?: string | null
  reasonDescribe: string
  supplierName: string
  totalAmount: Yuan
  /** Where goods go back to. */
  consigneeName: string
  consigneePhone: string
  consigneeAddr: string
  /** Of the parcel by which they go back. */
  deliveryNo?: string | null
}

export const purchaseOrdersApi = {
  appPurchaseOrderList: post<
    ListPage<PurchaseOrder>,
    PagingByNo & { shippingState: string; options: string }
  >('/api/appAchievement/appPurchaseOrderList', json),
  /** The body is the order's bare id. */
  appPurchaseOrderDetail: post<PurchaseOrder | null, string>(
    '/api/appAchievement/appPurchaseOrderDetail',
    json,
  ),

  applyGreenAfterSale: postOnce<
    null,
    {
      afterSaleType: AfterSaleType
      afterSaleCredentials: string[]
      details: string
      /** The order's serial number. */
      orderNo: string
      reason: string
    }
  >('/api/green-sales/apply-sale', { ...json, loading: true }),
  queryGreenAfterSale: post<GreenAfterSale | null, { serialNumber: string }>(
    '/api/green-sales-after-sales/detail',
    json,
  ),
  cancelGreenAfterSale: post<null, { afterSaleNo: string }>('/api/green-sales/cancel', {
    ...json,
    loading: true,
  }),
  /** 5: the goods are on their way back. */
  updateGreenAfterSale: mall<
    null,
    { afterSaleNo: string; status: 5; deliveryName: string; deliveryNo: string }
  >('/api/green-sales/update-status', { ...json, ...withLoading }),
}
