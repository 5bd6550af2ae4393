import type { ListPage, Paging } from '../reply'
import { json, post } from './endpoint'

/** A franchise store buys its stock here. */
export const purchasingApi = {
  selectFactoryList: post<ListPage<unknown>, Paging & { shopName?: string }>('/api/Center/selectFactoryList'),
  listStores: post<ListPage<unknown>, object>('/api/mobile/shop/listStore', json),
  pageStoreGoods: post<ListPage<unknown>, Paging & { type: number | string; productName?: string }>(
    '/api/store/goods/pageStoreGoods',
    json,
  ),
  /** Goods that the store has bought. */
  pagePurchaseGoods: post<ListPage<unknown>, object>('/api/store/goods/pagePurchaseGoods', json),
  addPurchaseGoodsCart: post<
    null,
    {
      count: number
      productId: string
      repositoryId: string
      shopId: string
      userId: string
      productType: number | string
    }
  >('/api/mobile/purchase-goods-cart/add', json),
  getPurchaseGoodsCartCount: post<number, object>('/api/mobile/purchase-goods-cart/getCount', json),
  /** The body is the order's bare id. */
  appPurchaseOrderDetail: post<unknown, string>('/api/appAchievement/appPurchaseOrderDetail', json),
}
