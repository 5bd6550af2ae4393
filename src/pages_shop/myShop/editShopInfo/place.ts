import type { Region } from '@/common/api/address'
import type { MyShop } from '@/common/api/myShop'

/** The address of a shop, as its pages pass it to each other. */
export interface ShopPlace extends Region {
  /** Street and house number. */
  street: string
}

export function placeOfShop(shop: Partial<MyShop>): ShopPlace {
  const { province, city, country = '', other_address: street = '' } = shop
  // Some cities have no counties.
  if (province && city) return { province, city, county: country, street }
  // Older records store the region in other fields.
  const { pro_name = '', city_name = '', district_name = '' } = shop
  return { province: pro_name, city: city_name, county: district_name, street }
}
