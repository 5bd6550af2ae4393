import type { ListPage, Paging, PagingByNo } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/** Goods between suppliers and franchise stores: what a supplier offers to them, and what a store has bought. */
export interface StockGoods {
  id: string
  name: string
  image_url?: string
  imageUrl?: string
  /** 1 for pick-up vouchers, 3 of the quick sale, 0 all others; written in two ways. */
  productType?: number
  product_type?: number
  /** 1 while it is on the shelf; in review 2, refused 3. */
  soldOut: number
  /** 1 pick-up at the shop, 2 parcel; both are joined by ",". */
  deliveryType?: string | null
  price: Yuan
  /** What stores pay for it. */
  costPrice?: Yuan
  repository: StockSpecification[] | null
  /** Where a supplier's goods come from. */
  product_province_name?: string
  product_city_name?: string
  product_area_name?: string
  /** Of whom a store has bought them, and where he is. */
  factoryId?: string
  factoryName?: string
  factoryProvinceName?: string
  factoryCityName?: string
  factoryAreaName?: string
}

/** A supplier of whom a store has bought. */
export interface FormerSupplier {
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
  /** 0 once its sale has been stopped. */
  can_buy: 0 | 1
}

/** What both do with their goods. */
export const stockGoodsApi = {
  /** Puts goods on the shelf (1) or takes them off: those that one supplies, or those that one has bought. */
  goodShelf: post<
    null,
    { productId: string; soldOut: 0 | 1; goodsType: 'supply' | 'shared'; productType?: number }
  >('/api/goods/goodShelf', json),
  /** Stops the sale of one specification (0), or goes on with it. */
  salesSetup: post<null, { repositoryId: string; canBuy: 0 | 1 }>('/api/goods/salesSetup', json),

  /** Of whom the store with this id has bought, by a part of his name. */
  listStores: post<ListPage<FormerSupplier>, PagingByNo & { shopId: string; shopName?: string }>(
    '/api/mobile/shop/listStore',
    json,
  ),
  /** What the user's store has bought; `shopId` is the supplier's, and "" stands for all. */
  pagePurchaseGoods: post<
    ListPage<StockGoods>,
    Paging & { productType?: number | ''; soldOut?: 0 | 1 | ''; productName?: string; shopId?: string }
  >('/api/store/goods/pagePurchaseGoods', json),
}
