import type { ListPage, PagingByNo } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/**
 * Quick sales: a salesperson sells a maker's goods, and his store buys in what has been sold. These servers tell why
 * they refuse in `massage`.
 */

/** What every one of these orders says of its goods: it has one specification of them. */
export interface QuickGoods {
  productImageUrl: string
  productName: string
  /** The specification. */
  productDetailGroupName: string
  /** Of a piece. */
  productSellPrice: Yuan
  productQuantity: number
}

/** Where goods go. Only the last part is known of a place that somebody has typed. */
export interface Addressee {
  addresseeName: string
  addresseePhone: string
  addresseeProvince: string
  addresseeCity: string
  addresseeDistrict: string
  addresseeDetailedAddress: string
}

/** What a consumer has bought through a salesperson's share. */
export interface QuickSale extends QuickGoods {
  id: string
  orderNumber: string
  /** By which it is paid. */
  mainOrderNumber: string
  orderStatus: number
  shopId: string
  shopName: string
  /** 1 the buyer fetches it, 0 it is sent. */
  distributionMode: number
  userName: string
  userPhone: string
  /** The price of the goods, and what has been paid for them. */
  totalAmount: Yuan
  actualAmount: Yuan
  courierNumber?: string
  addresseePhone: string
}

/** A quick sale, or the purchase that follows it, on its own page. */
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

/** 1 of one buyer, sent to him; 2 of several who fetch it; 3 the same, and too few yet. */
export type PurchaseMode = 1 | 2 | 3

/** What has been sold and waits to be bought in: a whole specification, or what one buyer gets sent. */
export interface PendingPurchase extends Pick<
  QuickGoods,
  'productImageUrl' | 'productName' | 'productDetailGroupName'
> {
  orderNumber: string
  purchaseMode: number
  repositoryId: string
  shopId: string
  shopName: string
  /** 0 for none. */
  minimumOrderQuantity: number
  totalBuyNum: number
  actualAmount: Yuan
}

type PendingKey = Pick<PendingPurchase, 'orderNumber' | 'purchaseMode' | 'repositoryId'>

/** What one buyer gets sent. */
export interface SinglePurchase extends Addressee, PendingKey {
  productQuantity: number
  totalAmount: Yuan
  minimumOrderQuantity: number
  addressId: string
}

/** What several fetch. */
export interface CombinedPurchase extends PendingKey {
  quantity: number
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

/** A purchase in its salesperson's list. */
export interface SalesmanPurchase extends Omit<QuickGoods, 'productDetailGroupName'> {
  orderNumber: string
  orderStatus: number
  repositoryName: string
  userName: string
  userPhone: string
  createdTime: string
}

/** The same for the store that pays it. */
export interface StorePurchase {
  /** By which its page asks for it. */
  orderId: string
  orderNumber: string
  /** By which it is paid. */
  mainOrderNumber: string
  orderStatus: number
  /** 1 when enough is ordered: nothing is then paid for the parcels. */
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
  /** What the goods cost, and what is left of it to pay; freight comes on top. */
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
  /** Codes of the menus; "-1" for all. */
  distributionMode: string
  timeScreening: string
}

type ByNumber = { orderNumber: string }

/** What a button does covers the page until the answer. */
const change = { ...json, loading: true }

export const quickSalesApi = {
  /** What the user has bought; -1 stands for all states. */
  listBought: post<QuickSale[] | null, PagingByNo & { keyword: string; orderStatus: number }>(
    '/api/mobile/order/quick-sale/query/user-order',
    json,
  ),
  cancelSale: post<null, ByNumber & { type: 'quick-sale' }>('/api/mobile/order/cancel', change),
  confirmReceipt: post<null, ByNumber & { type: 'quick-sale' | 'quick-sale-purchase' }>(
    '/api/mobile/order/confirm-receipt',
    change,
  ),

  /** What others have bought through the user. */
  querySalesStatistics: post<{ num: number; expectedIncome: Yuan } | null, object>(
    '/api/mobile/order/quick-sale/query/statistics',
    json,
  ),
  listSales: post<QuickSale[] | null, QuickSalesQuery>('/api/mobile/order/quick-sale/query/order', json),
  querySale: post<QuickOrderDetail | null, ByNumber>(
    '/api/mobile/order/quick-sale/query/order-details',
    json,
  ),

  /** How many wait to be bought in, and how many have been. */
  queryPurchaseStatistics: post<{ toBeReceivedNum: number; inStockNum: number } | null, object>(
    '/api/mobile/order/quick-sale-purchase/query/statistics',
    json,
  ),
  listPending: post<PendingPurchase[] | null, PagingByNo>(
    '/api/mobile/order/quick-sale-purchase/query/pending-order',
    json,
  ),
  /** The buyer behind a purchase of mode 1; those behind the other modes come by page. */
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

  /** What the store's salespeople ask it to buy in. */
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
