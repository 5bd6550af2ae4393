import type { Region } from '@/common/api/address'
import type { MyShop } from '@/common/api/myShop'

/** Where a shop is, as its pages hand it on. */
export interface ShopPlace extends Region {
  /** Street and house. */
  street: string
}

export function placeOfShop(shop: Partial<MyShop>): ShopPlace {
  const { province, city, country, other_address: street = '' } = shop
  if (province && city && country) return { province, city, county: country, street }
  // Older records have the region under other names.
  const { pro_name = '', city_name = '', district_name = '' } = shop
  return { province: pro_name, city: city_name, county: district_name, street }
}
