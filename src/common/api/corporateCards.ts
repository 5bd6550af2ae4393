import type { Encrypted } from '../cipher'
import type { PagingByNo } from '../reply'
import type { Bank } from './bankCards'
import { json, post, withLoading } from './endpoint'

/** The company account that receives a shop's payouts. */
export interface CorporateCardRecord {
  bankName: string
  companyName: string
  bankCardCode: string
}

/** Binds or changes the account. The last three fields are encrypted. */
export interface CorporateCardChange {
  openBankName: string
  /** The branch. */
  openBankAdd: string
  verificationCode: string
  companyName?: string
  bankCardCode?: string
  superBankCode?: string
}

const change = { ...json, ...withLoading }

export const corporateCardsApi = {
  listBank: post<
    { rows: Bank[]; totalPage: number },
    PagingByNo & { keyword: string; target: string; totalPage: number }
  >('/api/common/shop/listBank', json),
  /** Sends an SMS code. Returns how often the card can still be changed today. */
  withdrawalSendMessage: post<number | null>('/api/withdrawal/sendMessage', json),
  shopBandingCard: post<null, CorporateCardChange>('/api/shop/bandingCard', change),
  shopBandingCardUpdate: post<null, CorporateCardChange>('/api/shop/bandingCardUpdate', change),
  bandingCardUser: post<Encrypted<CorporateCardRecord> | null>('/api/bandingCard/user', json),
}
