import { json, mall, withLoading } from './endpoint'
import type { ShopPapers } from './myShop'

/** What a shop deals in; `pid` is its group. The ids come as numbers here, and as texts in other replies. */
export interface Business {
  id: string
  childName: string
  pid: string
}

export interface BusinessGroup {
  id: string
  childName: string
  childBusiness: Business[]
}

/** An application for a shop. With an `id` it corrects the one that was refused. */
export interface BusinessApplication extends ShopPapers {
  id: string
  userId: string
  /** 0 merchant, 4 serves meals. */
  omryShopType: 0 | 4
  computerImageUrl: string
  companyName: string
  corporateName: string
  phone: string
  province: string
  city: string
  county: string
  /** The county once more. */
  country: string
  /** The region in one text. */
  address: string
  provinceCode?: string
  cityCode?: string
  countryCode?: string
  otherAddress: string
  longitude?: string
  latitude?: string
  wxCode: string
  realName: string
  idCardNumber: string
  /** Ids, joined by commas. */
  shopBusinessIds: string
  businessStartTime: string
  businessEndTime: string
}

export const settlingApi = {
  /** `shopType`: 0 merchant, 1 serves meals. */
  listBusinesses: mall<BusinessGroup[], { shopType: 0 | 1 }>('/api/shopBusiness/list', json),
  /** Agrees when no other shop has the name. */
  checkShopName: mall<null, { shopName: string }>('/api/common/shop/checkShopName', withLoading),
  /** `agreeImage`: the signed agreement. */
  applyForShop: mall<null, BusinessApplication & { agreeImage: string }>(
    '/api/common/shop/insertOrUpdateBusinessApplication',
    withLoading,
  ),
}
