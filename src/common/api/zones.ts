import type { ListPage, PagingByNo } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

export interface ProductType {
  id: string
  name: string
}

/** Goods of a category. */
export interface CategoryGoods {
  id: string
  productId: string
  productImageUrl: string
  productName: string
  /** Contains "2" when parcel delivery is available. */
  deliveryType: string
  price: Yuan
  /** The market price. */
  personalPrice: Yuan | null
  /** 1 for goods paid with vouchers. */
  productType?: number | null
}

/** Goods of a theme area. */
export interface ThemeGoods {
  productId: string
  productName: string
  imageUrl: string
  price: Yuan
  originalPrice: Yuan
  deliveryType: string
  sellNum: number
  /** 1 for goods paid with vouchers. */
  productType?: number | null
}

/** Zones and theme areas: collections of goods put together by the mall. */
export const zonesApi = {
  /** Goods groups with their banners. */
  selectAreaList: post<{ list: { id: string; detail_image: string }[] }, { type: number }>(
    '/api/index/product/selectAreaList',
  ),
  listProductTypesByGroupId: post<ProductType[] | null, { id: string }>(
    '/api/common/mobile/product-type/listByGroupId',
    json,
  ),
  listProductsByType: post<ListPage<CategoryGoods>, PagingByNo & { groupId?: string; productTypeId: string }>(
    '/api/common/mobile/product/listByType',
    json,
  ),
  /** Categories of area 61 (new goods) or 62 (best sellers). `pid` is 0 for the top level. */
  queryThemeAreaType: post<ProductType[] | null, { id: number; pid: number | string }>(
    '/api/common/home/page/query/theme-area-type',
    json,
  ),
  /** `sort` 2 returns the newest first. */
  queryThemeAreaProduct: post<
    ThemeGoods[] | null,
    PagingByNo & { id: number; typeId: number | string; sort?: number | string }
  >('/api/common/home/page/query/theme-area-product', json),
}
