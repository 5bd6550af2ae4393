import type { ListPage } from '../reply'
import { json, post } from './endpoint'

export const goodsApi = {
  queryGoodsDetailedTwos: post<unknown, { goods_id: string; isSharedGoods: number | string }>(
    '/api/common/product/queryGoodsDetailedTwos',
  ),
  /** The stock and price of each specification. */
  queryGoodsSalesVolumes: post<unknown, { goods_id: string; isSharedGoods: number | string }>(
    '/api/common/product/queryGoodsSalesVolumes',
  ),
  getProductById: post<{ supportPoints: number } | null, { goodsId: string }>(
    '/api/common/product/getById',
    json,
  ),
  /** Goods of a flash sale. */
  getActivityProductById: post<unknown, { goodsId: string; isToday: string }>(
    '/api/common/activity/product/getById',
    json,
  ),
  getProductDetails: post<unknown, { id: string }>('/api/newProduct/getProductDetails', json),
  listRecommendProduct: post<unknown, { productId: string; pageNo: number; pageSize: number }>(
    '/api/newProduct/listRecommendProduct',
    json,
  ),
  /** Search by name. */
  queryGoodsName: post<ListPage<unknown>, { pageNum: number; pageSize: number; goodsName: string }>(
    '/api/index/product/queryGoodsName',
  ),
  /** A page of a shop's goods. */
  queryShopGoods: post<
    ListPage<unknown>,
    { id: string; desc: 'asc' | 'desc'; type: string; pageNum: number; pageSize: number }
  >('/api/common/center/queryShopGoods'),
  /** The query of the address that a share key stands for. */
  getProductShareParams: post<string, { shareIdentity: string }>(
    '/api/common/mobile/product/get-share-params',
    json,
  ),
  /** Reports that a salesperson's share was opened. */
  sellShare: post<unknown, { salesmanId: string; shareIdentity: string; productId: string }>(
    '/api/sell/share',
    json,
  ),
}
