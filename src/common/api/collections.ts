import type { PagingByNo } from '../reply'
import { json, mall, post } from './endpoint'
import type { Yuan } from './goods'

export interface CollectEntry {
  id: string
  type: 'PRODUCT' | 'SHOP'
  productId?: string
  productName?: string
  productImageUrl?: string
  productPrice?: Yuan
  /** 1: vouchers pay for them. */
  productType?: number | null
  /** 0 while the goods are not on sale yet. */
  can_buy?: 0 | 1
  shopId: string
  shopName: string
  shopLogo: string
  shopAddress: string
  /** How many users have collected it. */
  collectCount: number
  /** True, against its name, while it can still be opened. */
  isInvalid: boolean
}

type Search = PagingByNo & { name: string }

/** Goods and shops that a user has collected. */
export const collectionsApi = {
  /** Collects goods, or stops: the code is "success" when they are collected now. */
  toggleCollect: mall<null, { productId: string }>('/api/product-collect/toggle'),
  listUserCollect: post<CollectEntry[], Search>('/api/mobile/user-collect/list', json),
  listProductCollect: post<CollectEntry[], Search>('/api/mobile/product-collect/list', json),
  listShopCollect: post<CollectEntry[], Search>('/api/mobile/shop-collect/list', json),
  cancelUserCollect: post<null, { id: string; type: CollectEntry['type'] }>(
    '/api/mobile/user-collect/cancel',
    json,
  ),
}
