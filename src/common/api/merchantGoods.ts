import type { ListPage, Paging } from '../reply'
import { json, mall, mall2, withLoading, post } from './endpoint'

export interface SpecificationValue {
  /** Empty for one that was typed. */
  spec_value_Id: string
  spec_value_name: string
}

/** One way in which pieces of the same goods differ, such as their colour. */
export interface GoodsSpecification {
  spec_name: string
  /** Of one that the shop has stored; empty for one that was typed. */
  spec_Id: string
  type: 'text' | 'select'
  value: SpecificationValue[]
}

/** What a merchant tells of one SKU: prices in yuan, and its stock. */
export interface SkuValues {
  cost_price: string
  price: string
  /** What it costs elsewhere. */
  personal_price: string
  count: string
}

/** What a merchant tells of his goods. */
export interface GoodsBasics {
  productTypeId: string
  name: string
  /** Addresses joined by ",": the first stands in lists. */
  image_url: string
  /** HTML. */
  detail: string
  /** Ways joined by ",": 2 parcel, 1 pick-up. */
  deliveryType: string
  supportNoReasonRefund: 0 | 1
  canBuy: 0 | 1
}

export interface GoodsForEdit extends GoodsBasics {
  productTypeParentId: string
  /** Why the mall has refused it. */
  reason?: string | null
  /** Some goods have none, and an empty text instead. */
  goodsSpecFormat: GoodsSpecification[] | ''
  repositoryList:
    ({ repositoryId: string; productName: string; count: number } & Omit<SkuValues, 'count'>)[] | ''
}

/** 0 off the shelf, 1 on it, 2 in review, 3 refused. */
export type ShelfState = 0 | 1 | 2 | 3

export interface MerchantGoods {
  productId: string
  name: string
  image_url: string
  sold_out: ShelfState
  /** 4: bought from a supplier. */
  salesModeId?: number | null
  productRepositories?: { count: number; price: string }[]
  deliveryType?: string
  reason?: string | null
  /** 0 while shoppers see them and cannot buy them yet. */
  canBuy?: 0 | 1 | null
}

export interface GoodsGroup {
  classify: { id: string; name: string }
  children: { id: string; name: string }[]
}

/** The goods of a merchant's own shop. */
export const merchantGoodsApi = {
  queryYMProductList: mall2<
    ListPage<MerchantGoods>,
    Paging & { shopId: string; userId: string; goodsType: 'common' }
  >('/api/shop/queryYMProductList'),
  shelvesGoods: mall<null, { productId: string; shelf: 0 | 1 | 2; shopType: '1' | '2' | '3' }>(
    '/api/common/Center/shelvesGoods',
    withLoading,
  ),
  /** `deliveryType` lists the ways' ids: "2,1". */
  editDeliveryType: post<null, { deliveryType: string; productId: string }>('/api/editDeliveryType'),
  deleteProduct: mall<null, { id: string }>('/api/productSpec/deleteProduct', withLoading),
  queryGoodsForEdit: mall2<GoodsForEdit | null, { productId: string }>('/api/center/queryGoodsForEdit'),
  /** Each `count` is what is added to the stock, or taken from it. */
  updateCount: post<
    null,
    { productId: string; repositoryDetails: { repositoryId: string; count: number }[] }
  >('/api/repository/updateCount', json),
  selectProductType: mall2<GoodsGroup[]>('/api/common/productRelease/selectProductType'),
  addProduct: post<null, GoodsSubmission>('/api/center/addProduct'),
  updateGoods: post<null, GoodsSubmission>('/api/center/updateGoods'),
}

export interface GoodsSubmission extends GoodsBasics {
  /** Empty for new goods. */
  productId: string
  /** JSON of the specifications, and of the SKUs. */
  goodsSpecFormat: string
  repositoryList: string
  shopType: 2
  salesVirtual: 9999
}
