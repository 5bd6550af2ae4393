/** A user's shop as the user himself sees it, from his application on. */
export interface OwnShop {
  ownShopId: string
  companyName: string
  /** 1 merchant shop, 2 franchise store, 3 factory. */
  storeType: 1 | 2 | 3
  /** 0 stopped, 1 in review, 2 approved, 3 refused, 4 cancelled. */
  businessCheckState: 0 | 1 | 2 | 3 | 4
  /** 0 disabled, 1 normal. */
  status: 0 | 1
}
