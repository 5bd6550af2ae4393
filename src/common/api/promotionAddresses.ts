import type { ListPage, Paging } from '../reply'
import { market, marketOnce, withoutUserId } from './endpoint'

/** An entry of the promotion market's address book, which is separate from the mall's. */
export interface PromotionAddress {
  id: string
  accounts?: string
  user_name: string
  phone: string
  province: string
  city: string
  county?: string
  detail_add: string
  /** 1 for the default address, 2 for others. */
  type: number
}

export interface AddressFields {
  userName: string | undefined
  phone: string | undefined
  province: string
  city: string
  county: string
  detailAdd: string
  type: 1 | 2
}

const withAccounts = ({ accounts }: { accounts: string }) => ({ accounts })

export const promotionAddressesApi = {
  selectUserAddress: market<ListPage<PromotionAddress> | null, Paging>('/api/address/selectUserAdd', {
    userFields: withAccounts,
  }),
  /** `userName` and `phone` are encrypted. */
  addUserAdd: marketOnce<null, AddressFields>('/api/address/addUserAdd', { userFields: withAccounts }),
  /** All fields are sent unencrypted. */
  updateUserAdd: market<null, AddressFields & { id: string }>('/api/address/updateUserAdd', {
    ...withoutUserId,
    write: true,
  }),
}
