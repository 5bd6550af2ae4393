import type { ListPage, Paging } from '../reply'
import { json, mall, mall2, msgFirst, post, withLoading } from './endpoint'
import { openPaths } from './openPaths'
import type { StoredValue } from './specifications'

/** A value typed by the merchant, or one stored by the shop, which is sent as it was received. */
export interface SpecificationValue extends Partial<StoredValue> {
  spec_value_name: string
  /** Always empty. Typed values have this field, stored ones do not. */
  spec_value_Id?: string
}

/** A property that distinguishes the SKUs of the same goods, such as colour. */
export interface GoodsSpecification {
  spec_name: string
  /** The id of a specification stored by the shop. Empty when typed by the merchant. */
  spec_Id: string
  type: 'text' | 'select'
  value: SpecificationValue[]
}

/** The merchant's input for one SKU. Prices are in yuan. */
export interface SkuValues {
  cost_price: string
  price: string
  /** The market price, for comparison. */
  personal_price: string
  count: string
}

/** The merchant's input for goods. */
export interface GoodsBasics {
  productTypeId: string
  name: string
  /** URLs, joined by commas. The first is the cover picture. @open */
  image_url: string
  /** HTML. @open */
  detail: string
  /** Delivery methods, joined by commas: 1 pick-up, 2 parcel. */
  deliveryType: string
  supportNoReasonRefund: 0 | 1
  canBuy: 0 | 1
}

export interface GoodsForEdit extends GoodsBasics {
  productTypeParentId: string
  /** Why the mall has refused the goods. */
  reason?: string | null
  /** An empty string when there are none. */
  goodsSpecFormat: GoodsSpecification[] | ''
  repositoryList:
    ({ repositoryId: string; productName: string; count: number } & Omit<SkuValues, 'count'>)[] | ''
}

/** 0 off the shelf, 1 on the shelf, 2 in review, 3 refused. */
export type ShelfState = 0 | 1 | 2 | 3

export interface MerchantGoods {
  productId: string
  name: string
  image_url: string
  sold_out: ShelfState
  /** 4 for goods bought from a supplier. */
  salesModeId?: number | null
  productRepositories?: { count?: number; price: string }[]
  deliveryType?: string
  reason?: string | null
  /** 0 when the goods are visible but cannot be bought yet. */
  canBuy?: 0 | 1 | null
}

export interface ShelfRequest {
  productId: string
  /** 0 takes the goods off the shelf, 1 puts them there, 2 does so after a review. */
  shelf: 0 | 1 | 2
  /** 3 for goods bought from a supplier. Own goods: 1 in a factory, 2 in any other shop. */
  shopType: '1' | '2' | '3'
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
  shelvesGoods: mall<null, ShelfRequest>('/api/common/Center/shelvesGoods', { ...withLoading, ...msgFirst }),
  /** `deliveryType` contains the ids of the delivery methods: "2,1". */
  editDeliveryType: post<null, { deliveryType: string; productId: string }>('/api/editDeliveryType'),
  deleteProduct: mall<null, { id: string }>('/api/productSpec/deleteProduct', withLoading),
  queryGoodsForEdit: mall2<GoodsForEdit | null, { productId: string }>(openPaths.myShop.queryGoodsForEdit),
  /** `count` is the change in stock, negative to reduce it. */
  updateCount: post<
    null,
    { productId: string; repositoryDetails: { repositoryId: string; count: number }[] }
  >('/api/repository/updateCount', { ...json, ...msgFirst }),
  selectProductType: mall2<GoodsGroup[]>('/api/common/productRelease/selectProductType'),
  addProduct: post<null, GoodsSubmission>('/api/center/addProduct'),
  updateGoods: post<null, GoodsSubmission>('/api/center/updateGoods'),
}

export interface GoodsSubmission extends GoodsBasics {
  /** Empty for new goods. */
  productId: string
  /** JSON of the specifications and of the SKUs. */
  goodsSpecFormat: string
  repositoryList: string
  shopType: 2
  salesVirtual: 9999
}
