import type { ListPage, Paging } from '../reply'
import { market, marketOnce, optional, withoutUserId } from './endpoint'

/** Of the address book that the promotion market keeps for the user, beside the mall's. */
export interface PromotionAddress {
  id: string
  accounts?: string
  user_name: string
  phone: string
  province: string
  city: string
  county?: string
  detail_add: string
  /** 1 the default, 2 another. */
  type: number
}

interface AddressFields {
  userName: string | undefined
  phone: string | undefined
  province: string
  city: string
  county: string
  detailAdd: string
  type: 1 | 2
}

const own = ({ accounts }: { accounts: string }) => ({ accounts })

export const promotionAddressesApi = {
  selectUserAddress: market<ListPage<PromotionAddress> | null, Paging>('/api/address/selectUserAdd', {
    userFields: own,
    ...optional,
  }),
  /** `userName` and `phone` are encrypted. */
  addUserAdd: marketOnce<null, AddressFields>('/api/address/addUserAdd', { userFields: own }),
  /** Nothing is encrypted. */
  updateUserAdd: market<null, AddressFields & { id: string }>('/api/address/updateUserAdd', {
    ...withoutUserId,
    write: true,
  }),
}
