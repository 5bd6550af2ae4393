import type { ListPage, PagingByNo } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

export interface ProductType {
  id: string
  name: string
}

/** Goods of a product type. */
export interface CategoryGoods {
  id: string
  productId: string
  productImageUrl: string
  productName: string
  /** Holds a "2" when they come by parcel. */
  deliveryType: string
  price: Yuan
  /** The market price. */
  personalPrice: Yuan | null
  /** 1: vouchers pay for them. */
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
  /** 1: vouchers pay for them. */
  productType?: number | null
}

/** Zones and theme areas: shelves of goods that the mall puts together. */
export const zonesApi = {
  /** Goods groups with their banner. */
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
  /** Of the areas 61 (new goods) and 62 (hot-selling goods); `pid` is 0 for the top level. */
  queryThemeAreaType: post<ProductType[] | null, { id: number; pid: number | string }>(
    '/api/common/home/page/query/theme-area-type',
    json,
  ),
  /** A `sort` of 2 puts the newest first. */
  queryThemeAreaProduct: post<
    ThemeGoods[] | null,
    PagingByNo & { id: number; typeId: number | string; sort?: number | string }
  >('/api/common/home/page/query/theme-area-product', json),
}
