import type { ListPage, PagingByNo } from '../reply'
import { json, post } from './endpoint'

/** Zones and theme areas: shelves of goods that the mall puts together. */
export const zonesApi = {
  selectAreaList: post<ListPage<{ id: string; detail_image: string }>, { type: number }>(
    '/api/index/product/selectAreaList',
  ),
  listProductTypesByGroupId: post<{ id: string; name: string }[], { id: string }>(
    '/api/common/mobile/product-type/listByGroupId',
    json,
  ),
  listProductsByType: post<ListPage<unknown>, PagingByNo & { groupId: string; productTypeId: string }>(
    '/api/common/mobile/product/listByType',
    json,
  ),
  /** `pid` is 0 for the top level. */
  queryThemeAreaType: post<unknown[], { id: number; pid: number | string }>(
    '/api/common/home/page/query/theme-area-type',
    json,
  ),
  queryThemeAreaProduct: post<
    unknown[],
    PagingByNo & { id: number; typeId: number | string; sort?: number | string }
  >('/api/common/home/page/query/theme-area-product', json),
}
