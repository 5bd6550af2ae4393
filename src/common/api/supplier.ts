import type { ListPage, Paging } from '../reply'
import { json, post } from './endpoint'
import type { PurchaseOrder } from './purchaseOrders'
import type { StockGoods } from './stockGoods'

/** A supplier's goods for franchise stores, and the orders for them. */
export const supplierApi = {
  pageSupplierGoods: post<
    ListPage<StockGoods>,
    Paging & { productName?: string; productType?: 0 | 1; soldOut?: 0 | 1 }
  >('/api/supplier/goods/pageSupplierGoods', json),
  /** Sets the stock of each specification. */
  repositorySetUp: post<null, { repositoryId: string; count: number }[]>('/api/goods/repositorySetUp', json),

  pageSupplierOrder: post<ListPage<PurchaseOrder>, Paging & { productName?: string; shippingState?: number }>(
    '/api/supplier/order/pageSupplierOrder',
    json,
  ),
  querySupplierOrderDetail: post<PurchaseOrder | null, { serialNumber: string }>(
    '/api/supplier/order/queryOrderDetail',
    { contentType: 'application/x-www-form-urlencoded;charset=UTF-8' },
  ),
}
