import type { ListPage, PagingByNo } from '../reply'
import { json, post, withLoading } from './endpoint'
import type { Yuan } from './goods'

/**
 * Quick sales: a salesperson sells a manufacturer's goods, and the salesperson's store then purchases them. These
 * servers send the reason for a refusal in `massage`.
 */

/** The goods of an order. Each order has a single specification. */
export interface QuickGoods {
  productImageUrl: string
  productName: string
  /** The specification's name. */
  productDetailGroupName: string
  /** Unit price. */
  productSellPrice: Yuan
  productQuantity: number
}

/** The delivery address. An address typed by the user only has the last field. */
export interface Addressee {
  addresseeName: string
  addresseePhone: string
  addresseeProvince: string
  addresseeCity: string
  addresseeDistrict: string
  addresseeDetailedAddress: string
}

/** A consumer's order placed through a salesperson's link. */
export interface QuickSale extends QuickGoods {
  id: string
  orderNumber: string
  /** The number used for payment. */
  mainOrderNumber: string
  orderStatus: number
  shopId: string
  shopName: string
  /** 0 delivery, 1 pick-up. */
  distributionMode: number
  userName: string
  userPhone: string
  /** The price of the goods, and the amount paid. */
  totalAmount: Yuan
  actualAmount: Yuan
  courierNumber?: string
  addresseePhone: string
}

/** The details of a quick sale, or of the purchase that follows it. */
export interface QuickOrderDetail extends QuickGoods, Addressee {
  orderNumber: string
  orderStatus: number
  distributionMode: number
  shopId: string
  shopName: string
  totalAmount: Yuan
  actualAmount: Yuan
  paymentChannel: number
  payTime: string
  confirmReceiptTime: string
  remark: string
}

/**
 * 1 one buyer's order with delivery, 2 combined pick-up orders, 3 combined pick-up orders below the minimum quantity.
 */
export type PurchaseMode = 1 | 2 | 3

/**
 * Sold goods that have not been purchased yet: one buyer's order with delivery, or all pick-up orders of a
 * specification.
 */
export interface PendingPurchase extends Pick<
  QuickGoods,
  'productImageUrl' | 'productName' | 'productDetailGroupName'
> {
  orderNumber: string
  purchaseMode: number
  repositoryId: string
  shopId: string
  shopName: string
  /** 0 for no minimum. */
  minimumOrderQuantity: number
  totalBuyNum: number
  actualAmount: Yuan
}

type PendingKey = Pick<PendingPurchase, 'orderNumber' | 'purchaseMode' | 'repositoryId'>

/** The purchase for one buyer's order with delivery. */
export interface SinglePurchase extends Addressee, PendingKey {
  productQuantity?: number
  totalAmount: Yuan
  minimumOrderQuantity: number
  addressId: string
}

/** The purchase for combined pick-up orders. */
export interface CombinedPurchase extends PendingKey {
  quantity?: number
  buyerNum: number
  totalAmount: Yuan
  freight?: Yuan
}

export interface StockUpRequest {
  addressId: string
  addresseeDetailedAddress: string
  addresseeName: string
  addresseePhone: string
  /** 1 the buyer, 2 the salesperson, 3 the store. */
  addresseeRole: 1 | 2 | 3
  distributionMode: 0
  initiator: 1
  minimumOrderQuantity: number
  orderSource: 1
  paymentChannel: 0
  products: [{ quantity: number; repositoryId: string }]
  purchaseMode: number
  quickSaleOrderNumber: string
}

/** A purchase in the salesperson's list. */
export interface SalesmanPurchase extends Omit<QuickGoods, 'productDetailGroupName'> {
  orderNumber: string
  orderStatus: number
  repositoryName: string
  userName: string
  userPhone: string
  createdTime: string
}

/** A purchase in the list of the store that pays for it. */
export interface StorePurchase {
  /** The id used to request the details. */
  orderId: string
  orderNumber: string
  /** The number used for payment. */
  mainOrderNumber: string
  orderStatus: number
  /** 1 when the minimum quantity is reached, which makes shipping free. */
  isSatisfyMinimum: number
  distributionMode: number
  supplierName: string
  productImageUrl: string
  productName: string
  repositoryName: string
  productPrice: Yuan
  repositoryId: string
  productId: string
  productQuantity: number
  remark: string
  /** The price of the goods, and the amount left to pay without `freight`. */
  totalAmount: Yuan
  actualAmount: Yuan
  freight?: Yuan
  paymentChannel: number
  salesmanId: string
  salesmanName: string
  addresseeName: string
  addresseePhone: string
  createdTime: string
  courierNumber?: string
}

export interface StorePurchaseDetail
  extends
    Addressee,
    Pick<
      StorePurchase,
      | 'orderNumber'
      | 'orderStatus'
      | 'distributionMode'
      | 'productImageUrl'
      | 'productName'
      | 'repositoryName'
      | 'productPrice'
      | 'productQuantity'
      | 'totalAmount'
      | 'freight'
      | 'paymentChannel'
      | 'courierNumber'
    > {
  deliveryTime: string
  confirmReceiptTime: string
}

export interface QuickSalesQuery extends PagingByNo {
  keyword: string
  /** -1 for all. */
  orderStatus: number
  /** Codes of the filter menus. "-1" for all. */
  distributionMode: string
  timeScreening: string
}

type ByNumber = { orderNumber: string }

/** Covers the page with a loading indicator, for buttons. */
const change = { ...json, ...withLoading }

export const quickSalesApi = {
  /** The user's own orders. `orderStatus` -1 returns all. */
  listBought: post<QuickSale[] | null, PagingByNo & { keyword: string; orderStatus: number }>(
    '/api/mobile/order/quick-sale/query/user-order',
    json,
  ),
  cancelSale: post<null, ByNumber & { type: 'quick-sale' }>('/api/mobile/order/cancel', change),
  confirmReceipt: post<null, ByNumber & { type: 'quick-sale' | 'quick-sale-purchase' }>(
    '/api/mobile/order/confirm-receipt',
    change,
  ),

  /** Orders placed through the user's links. */
  querySalesStatistics: post<{ num: number; expectedIncome: Yuan } | null, object>(
    '/api/mobile/order/quick-sale/query/statistics',
    json,
  ),
  listSales: post<QuickSale[] | null, QuickSalesQuery>('/api/mobile/order/quick-sale/query/order', json),
  querySale: post<QuickOrderDetail | null, ByNumber>(
    '/api/mobile/order/quick-sale/query/order-details',
    json,
  ),

  /** Number of sold orders still to be purchased, and of those already purchased. */
  queryPurchaseStatistics: post<{ toBeReceivedNum: number; inStockNum: number } | null, object>(
    '/api/mobile/order/quick-sale-purchase/query/statistics',
    json,
  ),
  listPending: post<PendingPurchase[] | null, PagingByNo>(
    '/api/mobile/order/quick-sale-purchase/query/pending-order',
    json,
  ),
  /** The order behind a purchase of mode 1. `listCombinedPending` returns those of the other modes. */
  querySinglePending: post<QuickSale[] | null, ByNumber>(
    '/api/mobile/order/quick-sale-purchase/query/single-pending',
    json,
  ),
  listCombinedPending: post<QuickSale[] | null, PagingByNo & { repositoryId: string }>(
    '/api/mobile/order/quick-sale-purchase/query/combined-pending',
    json,
  ),
  querySinglePurchase: post<SinglePurchase | null, PendingKey>(
    '/api/mobile/order/quick-sale-purchase/query/single-consolidated',
    json,
  ),
  queryCombinedPurchase: post<CombinedPurchase | null, PendingKey>(
    '/api/mobile/order/quick-sale-purchase/query/combined-consolidated',
    json,
  ),
  stockUp: post<null, StockUpRequest>('/api/mobile/order/quick-sale-purchase/pre', change),
  listPurchases: post<SalesmanPurchase[] | null, PagingByNo & { orderStatus: number }>(
    '/api/mobile/order/quick-sale-purchase/query/order',
    json,
  ),
  queryPurchase: post<QuickOrderDetail | null, ByNumber>(
    '/api/mobile/order/quick-sale-purchase/query/order-details',
    json,
  ),

  /** Purchases requested by the store's salespeople. */
  listStorePurchases: post<
    ListPage<StorePurchase> | null,
    PagingByNo & { productName: string; orderStatus: string }
  >('/api/mobile/order/franchise/salesperson/list', json),
  queryStorePurchase: post<StorePurchaseDetail | null, { id: string }>(
    '/api/sub-order-detail/franchise/salesperson/detail-order',
    json,
  ),
  rejectPurchase: post<null, ByNumber>('/api/mobile/order/quick-sale-purchase/reject', change),
}
