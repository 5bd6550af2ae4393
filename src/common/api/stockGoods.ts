import type { ListPage, Paging, PagingByNo } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/** Goods offered by a supplier to franchise stores, or bought by a store. */
export interface StockGoods {
  id: string
  name: string
  image_url?: string
  imageUrl?: string
  /** 1 goods for pick-up vouchers, 3 quick sale, 0 all others. Servers use either spelling. */
  productType?: number
  product_type?: number
  /** 1 on the shelf, 2 in review, 3 refused, otherwise off the shelf. */
  soldOut: number
  /** 1 pick-up, 2 parcel, joined by commas. */
  deliveryType?: string | null
  price: Yuan
  /** The price for franchise stores. */
  costPrice?: Yuan
  repository: StockSpecification[] | null
  /** Where a supplier's goods are shipped from. */
  product_province_name?: string
  product_city_name?: string
  product_area_name?: string
  /** The supplier of a store's goods, and its location. */
  factoryId?: string
  factoryName?: string
  factoryProvinceName?: string
  factoryCityName?: string
  factoryAreaName?: string
}

/** A supplier from which the store has bought. */
export interface StoreSupplier {
  shopId: string
  shopName: string
  shopAddr: string
  shopImage: string
}

export interface StockSpecification {
  id: string
  product_detail_group_name: string
  count: number
  price: Yuan
  cost_price?: Yuan
  /** 0 when sales have been stopped. */
  can_buy: 0 | 1
}

/** Stock management for suppliers and franchise stores. */
export const stockGoodsApi = {
  /**
   * Puts goods on the shelf (1) or takes them off (0). `goodsType`: "supply" for a supplier's goods, "shared" for a
   * store's.
   */
  goodShelf: post<
    null,
    { productId: string; soldOut: 0 | 1; goodsType: 'supply' | 'shared'; productType?: number }
  >('/api/goods/goodShelf', json),
  /** Stops (0) or resumes (1) the sale of a specification. */
  salesSetup: post<null, { repositoryId: string; canBuy: 0 | 1 }>('/api/goods/salesSetup', json),

  /** Suppliers of the store `shopId`, optionally filtered by name. */
  listStores: post<ListPage<StoreSupplier>, PagingByNo & { shopId: string; shopName?: string }>(
    '/api/mobile/shop/listStore',
    json,
  ),
  /** Goods bought by the user's store. `shopId` is the supplier's, "" returns all. */
  pagePurchaseGoods: post<
    ListPage<StockGoods>,
    Paging & { productType?: number | ''; soldOut?: 0 | 1 | ''; productName?: string; shopId?: string }
  >('/api/store/goods/pagePurchaseGoods', json),
}
