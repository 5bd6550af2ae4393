import type { ListPage, Paging } from '../reply'
import { json, mall, mall2, mallOnce, msgFirst, post, withLoading } from './endpoint'
import { openPaths } from './openPaths'

/** A delivery address of a user. */
export interface AddressRecord {
  id: string
  user_id: string
  /** The recipient's name. */
  name: string
  phone: string
  province: string
  /** Same as the province for municipalities. */
  city: string
  county: string
  /** Street and house number. */
  detailed: string
  is_default: boolean
  /** What the address was picked for. Set on records passed to an order. */
  payStatus?: AddressPickMode
}

/** 1 for an order being placed, 3 for a paid order that has not been shipped. */
export type AddressPickMode = 1 | 3

export type Region = Pick<AddressRecord, 'province' | 'city' | 'county'>

export interface AddressForm extends Region {
  name: string
  phone: string
  detailed: string
  isDefault: 0 | 1
}

/** The delivery address of an order. */
export interface OrderAddress extends Region {
  consigneeName: string
  consigneePhone: string
  detailed: string
}

export interface City {
  city: string
  cityId: string
  /** Some cities have no counties. */
  areaMap?: { area: string; areaId: string }[]
}
export interface Province {
  province: string
  provinceId: string
  cityMap?: City[] | null
}

export const addressApi = {
  /** All provinces with their cities and counties. */
  getAddress: post<{ areaData: Province[] }>('/api/common/address/getAddress', json),

  /** Addresses whose name or phone contains `nameOrPhone`. Empty returns all. */
  listUserAddresses: mall2<ListPage<AddressRecord>, Paging & { userId: string; nameOrPhone: string }>(
    openPaths.addresses.listUserAddresses,
  ),
  queryDefaultAddress: mall2<AddressRecord | null>(openPaths.addresses.queryDefaultAddress),
  addUserAddress: mallOnce<null, AddressForm & { address: string }>(openPaths.addresses.addUserAddress, {
    ...withLoading,
    ...msgFirst,
  }),
  saveUserAddress: mall<null, AddressForm & { id: string; userId?: string; address?: string }>(
    openPaths.addresses.saveUserAddress,
    withLoading,
  ),
  deleteUserAddress: mall<null, { id: string }>(openPaths.addresses.deleteUserAddress),
  batchDeleteUserAddress: post<null, { ids: string[] }>('/api/mobile/user-address/batch-delete', json),
  /** Changes the address of a paid order. The response's `message` is the new address. */
  changeOrderAddress: mall2<null, OrderAddress & { orderId: string }>(
    openPaths.addresses.changeOrderAddress,
    withLoading,
  ),
}
