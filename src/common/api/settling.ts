import { json, mall, msgFirst, withLoading } from './endpoint'
import type { ShopDocuments } from './myShop'

/** A shop's line of business. `pid` is the id of its group. Ids are numbers in this response and strings in others. */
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

/** An application for a shop. Set `id` to correct a refused application. */
export interface BusinessApplication extends ShopDocuments {
  id: string
  userId: string
  /** 0 merchant, 4 restaurant. */
  omryShopType: 0 | 4
  computerImageUrl: string
  companyName: string
  corporateName: string
  phone: string
  province: string
  city: string
  county: string
  /** The county again. */
  country: string
  /** The region as one string. */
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
  /** `shopType`: 0 merchant, 1 restaurant. */
  listBusinesses: mall<BusinessGroup[], { shopType: 0 | 1 }>('/api/shopBusiness/list', json),
  /** Succeeds when the name is available. */
  checkShopName: mall<null, { shopName: string }>('/api/common/shop/checkShopName', withLoading),
  /** `agreeImage` is the signed agreement. */
  applyForShop: mall<null, BusinessApplication & { agreeImage: string }>(
    '/api/common/shop/insertOrUpdateBusinessApplication',
    { ...withLoading, ...msgFirst },
  ),
}
