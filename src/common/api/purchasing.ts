import type { ListPage, Paging } from '../reply'
import { json, post } from './endpoint'
import type { SkuRecord } from './goods'

/** A supplier's goods, as a franchise store finds them. */
export interface PurchaseGoods {
  /** By which they are asked for. */
  goods_id: string
  /** By which they are ordered. */
  id: string
  name: string
  image_url: string
  /** As in a goods record's `delivery_type`. */
  deliveryType: string
  shop_id: string
  shop_name: string
  shop_address: string
  repository: Pick<
    SkuRecord,
    'id' | 'product_detail_group_name' | 'cost_price' | 'count' | 'product_image_url'
  >[]
}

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
