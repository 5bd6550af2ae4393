import type { ShopState } from '../reviews'
import { mall, mall2, mall2Once, withLoading } from './endpoint'
import { openPaths } from './openPaths'

/** URLs of a shop's documents. Fields with several pictures join them by commas. */
export interface ShopDocuments {
  businessImageUrl?: string
  idCardFrontImageUrl?: string
  idCardBackImageUrl?: string
  idCardHandImageUrl?: string
  foodBusinessLicenseUrl?: string
  foodProductionLicenseUrl?: string
  productReportUrl?: string
  /** For restaurants. */
  healthCertificate?: string
  otherQualification?: string
}

/** A user's own shop, or the application for one. */
export interface MyShop extends Partial<Omit<ShopDocuments, 'otherQualification'>> {
  id: string
  ownShopId: string
  /** Replaces `ownShopId` in some responses. */
  shopid?: string
  businessCheckState?: ShopState
  /** Reason for a refusal. */
  denyBecause?: string | null
  /** 0 disabled, 1 normal. */
  status: number
  /** 1 merchant shop, 2 franchise store, 3 factory. */
  storeType?: number
  /** 2: no longer a franchise store. */
  storeStatus?: number | null
  /** 0 and 1 show the supplier tools to a factory. */
  isDisplay?: number | null
  /** 1 once an agreement with a supplier has been signed, whatever the review's result. */
  franchiseSigned?: number | null
  /** 0 merchant, 4 restaurant. */
  omryShopType?: number
  /** 3: all goods have a single SKU. */
  omry_shop_type?: number
  shopBusinessReflections?: { businessId: string; businessName: string; businessType: string }[] | null

  /** The shop's name. */
  companyName?: string
  /** The company's name. */
  corporateName?: string
  computerImageUrl?: string
  shopPhone?: string
  phone?: string
  province?: string
  city?: string
  /** The county. */
  country?: string
  /** Street and house number. */
  otherAddress?: string
  wxCode?: string | null
  realName?: string
  idCardNumber?: string
  businessStartTime?: string
  businessEndTime?: string
  other_qualification?: string | null

  /** The same fields, as named in the response for the shop's own page. */
  company_name?: string
  logo_url?: string
  other_address?: string
  real_name?: string
  id_card_number?: string
  business_image_url?: string
  id_card_front_image_url?: string
  id_card_back_image_url?: string
  id_card_hand_image_url?: string
  /** The region in older records, which lack `province`, `city` and `country`. */
  pro_name?: string
  city_name?: string
  district_name?: string
}

export interface ShopAddressChange {
  otherAddress: string
  province: string
  city: string
  country: string
  /** Missing when the map does not find the address. @open */
  longitude?: string
  /** @open */
  latitude?: string
}

/** An owner's change to a running shop. */
export type ShopChange = { computerImageUrl: string } | { phone: string } | ShopAddressChange

/** A merchant's own shop. */
export const myShopApi = {
  /** Has no data when the user has never applied for a shop. */
  queryMyShop: mall2<MyShop | null>(openPaths.myShop.queryMyShop),
  /** Verifies an SMS code (`password`) sent to the shop's current phone, or to its new one. */
  checkSmsCode: mall2Once<null, { phone: string; password: string }>(openPaths.myShop.checkSmsCode),
  updateShopInfo: mall<null, { id: string; userId: string } & ShopChange>(
    openPaths.myShop.updateShopInfo,
    withLoading,
  ),
}
