import type { ShopState } from '../reviews'
import { mall, mall2, mallOnce, withLoading } from './endpoint'

/** Pictures of a shop's papers; of one kind, several are joined by commas. */
export interface ShopPapers {
  businessImageUrl?: string
  idCardFrontImageUrl?: string
  idCardBackImageUrl?: string
  idCardHandImageUrl?: string
  foodBusinessLicenseUrl?: string
  foodProductionLicenseUrl?: string
  productReportUrl?: string
  /** Of those who serve meals. */
  healthCertificate?: string
  otherQualification?: string
}

/** A user's own shop, or his application for one. */
export interface MyShop extends Partial<Omit<ShopPapers, 'otherQualification'>> {
  id: string
  ownShopId: string
  businessCheckState: ShopState
  /** Why it has been refused. */
  denyBecause?: string | null
  /** 0 disabled, 1 normal. */
  status: number
  /** 1 merchant shop, 2 franchise store, 3 factory. */
  storeType?: number
  /** 2: no franchise store any more. */
  storeStatus?: number | null
  /** A factory has the supplier's tools with 0 and 1. */
  isDisplay?: number | null
  /** 1 once an agreement with a supplier has been signed, whatever has become of it. */
  franchiseSigned?: number | null
  /** 0 merchant, 4 serves meals. */
  omryShopType?: number
  /** 3: all its goods come in one piece. */
  omry_shop_type?: number
  shopBusinessReflections?: { businessId: string; businessName: string; businessType: string }[] | null

  /** The shop's name. */
  companyName?: string
  /** The company's. */
  corporateName?: string
  computerImageUrl?: string
  shopPhone?: string
  phone?: string
  province?: string
  city?: string
  /** The county. */
  country?: string
  /** Street and house. */
  otherAddress?: string
  wxCode?: string | null
  realName?: string
  idCardNumber?: string
  businessStartTime?: string
  businessEndTime?: string
  other_qualification?: string | null

  /** The shop's own page has these names for the same. */
  company_name?: string
  logo_url?: string
  other_address?: string
  real_name?: string
  id_card_number?: string
  business_image_url?: string
  id_card_front_image_url?: string
  id_card_back_image_url?: string
  id_card_hand_image_url?: string
  /** The region in older records, which lack the one above. */
  pro_name?: string
  city_name?: string
  district_name?: string
}

/** What an owner changes of his running shop. */
export type ShopChange =
  | { computerImageUrl: string }
  | { phone: string }
  | {
      otherAddress: string
      province: string
      city: string
      country: string
      /** On the map; empty where that does not know the address. */
      longitude: string
      latitude: string
    }

/** A merchant's own shop. */
export const myShopApi = {
  /** Nothing for who has never applied for one. */
  queryMyShop: mall2<MyShop | null>('/api/common/shop/queryMyShop'),
  /** Proves by the code that it has got that a phone is his: the shop's present one, and the next. */
  checkSmsCode: mallOnce<null, { phone: string; password: string }>('/api/common/shop/checkSmsCode'),
  updateShopInfo: mall<null, { id: string; userId: string } & ShopChange>(
    '/api/common/shop/updateShopInfo',
    withLoading,
  ),
}
