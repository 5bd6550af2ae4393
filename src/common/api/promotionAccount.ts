import { market } from './endpoint'

/** What the market keeps of an account. It comes as one cipher text. */
export interface MarketAccount {
  id: string
  phone: string
  userName?: string
  headAdd?: string
  /** 2: proven by a face check. */
  auditStatus?: number
  /** Something stands here when a management password has been set. */
  tradingPwd?: string
  bankNumber?: string
  bankName?: string
  realName?: string
  cardNumber?: string
  cardFrontImageUrl?: string
  cardBackImageUrl?: string
}

/** The last change of the bank card that somebody has asked for. */
export interface MarketCardChange {
  id: string
  /** 1 in review, 2 granted, 3 refused. */
  auditStatus: number
}

/** What became of it. It comes as one cipher text. */
export interface MarketCardReview {
  createTime: string
  auditStatus: number
  auditReason?: string
  bankBefore: string
  openBankAddBefore: string
  bankNumberBefore: string
  bank: string
  openBankAdd: string
  bankNumber: string
}

const own = ({ accounts }: { accounts: string }) => ({ accounts })

export const promotionAccountApi = {
  /** A `MarketAccount`. */
  queryUserByAccounts: market<string>('/api/login/queryUserByAccounts', { own }),
  bankUpdateQuery: market<MarketCardChange | null>('/api/bank/bankUpdateQuery'),
  /** A `MarketCardReview`. */
  bankUpdateLog: market<string, { id: string }>('/api/bank/bankUpdateLog'),
}
