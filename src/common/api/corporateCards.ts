import type { Encrypted } from '../cipher'
import type { PagingByNo } from '../reply'
import type { Bank } from './bankCards'
import { json, optional, post } from './endpoint'

/** The company's account to which a shop's money is paid out. */
export interface CorporateCardRecord {
  bankName: string
  companyName: string
  bankCardCode: string
}

/** What binds or changes it; the last three travel encrypted. */
export interface CorporateCardChange {
  openBankName: string
  /** The branch. */
  openBankAdd: string
  verificationCode: string
  companyName?: string
  bankCardCode?: string
  superBankCode?: string
}

const change = { ...json, write: true, loading: true }

export const corporateCardsApi = {
  listBank: post<
    { rows: Bank[]; totalPage: number },
    PagingByNo & { keyword: string; target: string; totalPage: number }
  >('/api/common/shop/listBank', json),
  /** Sends an SMS code; gives how often the card can still be changed today. */
  withdrawalSendMessage: post<number>('/api/withdrawal/sendMessage', json),
  shopBandingCard: post<null, CorporateCardChange>('/api/shop/bandingCard', change),
  shopBandingCardUpdate: post<null, CorporateCardChange>('/api/shop/bandingCardUpdate', change),
  bandingCardUser: post<Encrypted<CorporateCardRecord> | null>('/api/bandingCard/user', {
    ...json,
    ...optional,
  }),
}
