import type { ListPage, PagingByNo } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/** Goods that their maker sells directly, through salespeople's shares or in their zone. */
export interface SharedGoods {
  productId: string
  productImgUrl: string
  productName: string
  productPrice: Yuan
  productSalesVolume: number
  /** How many are left. */
  productTotalCount: number
}

export interface DirectSpecification {
  /** By which it is ordered. */
  repositoryId: string
  repositoryName: string
  productId: string
  price: Yuan
  count: number
  /** Who orders fewer fetches them. */
  buyMinQuantity: number
  postage: Yuan
}

export interface DirectGoods {
  productId: string
  productName: string
  productImageList: { imageId: string; productImageUrl: string }[]
  productMinPrice: Yuan
  productTotalCount: number
  productSalesVolume: number
  /** HTML. */
  productDetail: string
  productRepositoryList: DirectSpecification[]
  shopId: string
  shopName: string
  shopAddress: string
  shopLogo: string
  shopPhone: string
  /** Sold by the store that serves who has no salesperson. */
  isDefaultFranchise: boolean
}

/** In the list of its shop. */
export interface DirectShopGoods {
  id: string
  productId: string
  productName: string
  productImageUrl: string
  productPrice: Yuan
  productSalesVolume: number
}

type Sharing = { shareType: 1 } | { shareType: 2; productId: string }

interface ShopGoodsQuery extends PagingByNo {
  shopId: string
  /** 1 rising, 2 falling. */
  shortType: 1 | 2
  /** 1 by sales, 2 by price. */
  shortField: 1 | 2
  productName?: string
}

export const directSalesApi = {
  /** What can be shared; with type 2 behind the goods that have been. */
  pageDirectSalesShare: post<
    (Partial<SharedGoods> & { pageShareDirectSalesProductRspList: ListPage<SharedGoods> }) | null,
    PagingByNo & Sharing
  >('/api/mobile/vor-product/v3/direct-sales/pageShare', json),
  getDirectSalesProductDetail: post<DirectGoods | null, { id: string; productType: 3 }>(
    '/api/mobile/vor-product/v3/direct-sales/product-detail',
    json,
  ),
  getDirectSalesShopProducts: post<ListPage<DirectShopGoods> | null, ShopGoodsQuery>(
    '/api/common/mobile/vor-product/v3/direct-sales/shop-product',
    json,
  ),
}
