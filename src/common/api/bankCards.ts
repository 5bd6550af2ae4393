import type { PagingByNo } from '../reply'
import { json, post } from './endpoint'

export const bankCardsApi = {
  queryBankInfoList: post<unknown, object | void>('/api/query/omryBankInfoList', json),
  listBank: post<
    { rows: { shortName: string; superBankCode: string }[]; totalPage: number },
    PagingByNo & { keyword: string; target: string; totalPage: number }
  >('/api/common/shop/listBank', json),
  /** Sends an SMS code; gives how often the card can still be changed today. */
  withdrawalSendMessage: post<number>('/api/withdrawal/sendMessage', json),
  shopBandingCard: post<null, object>('/api/shop/bandingCard', json),
  shopBandingCardUpdate: post<null, object>('/api/shop/bandingCardUpdate', json),
  /** The bound card, encrypted: read it with `$decryptData`. Empty when there is none. */
  bandingCardUser: post<string | null>('/api/bandingCard/user', json),
}
