import type { PagingByNo } from '../reply'
import { json, mall, post } from './endpoint'
import type { Yuan } from './goods'
import { openPaths } from './openPaths'

export interface CollectEntry {
  id: string
  type: 'PRODUCT' | 'SHOP'
  productId?: string
  productName?: string
  productImageUrl?: string
  productPrice?: Yuan
  /** 1 for goods paid with vouchers. @open */
  productType?: number | null
  /** 0 while the goods are not on sale yet. */
  can_buy?: 0 | 1
  shopId: string
  shopName: string
  shopLogo: string
  shopAddress: string
  /** Number of users who have collected it. */
  collectCount: number
  /** Despite its name, true while the entry is still valid. */
  isInvalid: boolean
}

type Search = PagingByNo & { name: string }

/** Goods and shops that a user has collected. */
export const collectionsApi = {
  /** Collects the goods or removes them. The code is "success" when they are now collected. */
  toggleCollect: mall<null, { productId: string }>(openPaths.goods.toggleCollect),
  listUserCollect: post<CollectEntry[], Search>('/api/mobile/user-collect/list', json),
  listProductCollect: post<CollectEntry[], Search>('/api/mobile/product-collect/list', json),
  listShopCollect: post<CollectEntry[], Search>('/api/mobile/shop-collect/list', json),
  cancelUserCollect: post<null, { id: string; type: CollectEntry['type'] }>(
    '/api/mobile/user-collect/cancel',
    json,
  ),
}
