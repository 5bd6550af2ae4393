import type { ListPage, Paging } from '../reply'
import { json, mall, mall2, mallOnce, optional, post, withLoading } from './endpoint'

/** A delivery address of a user. */
export interface AddressRecord {
  id: string
  user_id: string
  /** Who receives the goods. */
  name: string
  phone: string
  province: string
  /** Repeats the province under a municipality. */
  city: string
  county: string
  /** Street and house. */
  detailed: string
  is_default: boolean
  /** For what it was picked; stands on a record that is handed to an order. */
  payStatus?: AddressPickMode
}

/** 1: for an order that is being placed. 3: for a paid order that has not been shipped. */
export type AddressPickMode = 1 | 3

export type Region = Pick<AddressRecord, 'province' | 'city' | 'county'>

export interface AddressForm extends Region {
  name: string
  phone: string
  detailed: string
  isDefault: 0 | 1
}

/** Where an order goes. */
export interface OrderAddress extends Region {
  consigneeName: string
  consigneePhone: string
  detailed: string
}

export interface Province {
  province: string
  provinceId: string
  cityMap: {
    city: string
    cityId: string
    areaMap: { area: string; areaId: string }[]
  }[]
}

export const addressApi = {
  /** The country's regions. */
  getAddress: post<{ areaData: Province[] }>('/api/common/address/getAddress', json),

  /** Addresses whose name or phone holds the text; all for an empty one. */
  listUserAddresses: mall2<ListPage<AddressRecord>, Paging & { userId: string; nameOrPhone: string }>(
    '/api/mobile/user-address/list',
  ),
  queryDefaultAddress: mall2<AddressRecord | null>('/api/mobile/user-address/default', optional),
  addUserAddress: mallOnce<null, AddressForm & { address: string }>(
    '/api/mobile/user-address/add',
    withLoading,
  ),
  saveUserAddress: mall<null, AddressForm & { id: string; userId?: string; address?: string }>(
    '/api/mobile/user-address/update',
    withLoading,
  ),
  deleteUserAddress: mall<null, { id: string }>('/api/mobile/user-address/delete'),
  batchDeleteUserAddress: post<null, { ids: string[] }>('/api/mobile/user-address/batch-delete', json),
  /** Sends a paid order elsewhere. The reply's message is the new address. */
  changeOrderAddress: mall2<null, OrderAddress & { orderId: string }>(
    '/api/vrelorder/changeOrderAddress',
    withLoading,
  ),
}
