import type { MyShop } from '../../src/common/api/mine'

/** A user's shop as the user himself sees it, from his application on. */
export interface OwnShop extends MyShop {
  companyName: string
  /** 1 merchant shop, 2 franchise store, 3 factory. */
  storeType: 1 | 2 | 3
}
