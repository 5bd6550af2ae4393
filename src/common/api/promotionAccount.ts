import type { Encrypted } from '../cipher'
import type { CardState } from '../reviews'
import { market, optional, withoutUserId } from './endpoint'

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
  auditStatus?: CardState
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
/** Of records that go out encrypted, field by field. */
type Sealed<Name extends string> = Record<Name, string | undefined>

interface NewPassword extends Sealed<'pwdo' | 'pwdt'> {
  /** Came by text message. */
  noteNum: string
}

/** A bank and one of its branches. */
export interface MarketBranch {
  bank: string
  lName: string
}

interface CardChangeWish extends Sealed<'bankNumber' | 'realName' | 'cardNumber' | 'reservePhone'> {
  bankName: string
  bankProvince: string
  bankCity: string
  bankProvinceCode: string
  bankCityCode: string
  openBankAdd: string
  /** Addresses of his picture with his identity card, and of his signature. */
  cardImg: string
  signImg: string
  reason: string
}

export const promotionAccountApi = {
  /** New users may have no account yet, and are refused. */
  queryUserByAccounts: market<Encrypted<MarketAccount>>('/api/login/queryUserByAccounts', {
    userFields: own,
  }),
  /** The same, without data when the user has no account yet. */
  findAccount: market<Encrypted<Partial<MarketAccount>> | null>('/api/login/queryUserByAccounts', {
    userFields: own,
    ...optional,
  }),

  /** Allows a check of the face; gives its id. */
  startFaceCheck: market<string, { metaInfo: string }>('/api/login/RealPersonAuthentication'),
  describeFaceCheck: market<null, { CertifyId: string }>('/api/login/DescribeFaceVerify'),

  insertTradingPwd: market<null, NewPassword>('/api/login/insertTradingPwd', {
    userFields: own,
    write: true,
  }),
  updateTradingPwd: market<null, NewPassword>('/api/login/updateTradingPwd', {
    userFields: own,
    write: true,
  }),

  insertBankInfo: market<
    null,
    Sealed<
      | 'accounts'
      | 'realName'
      | 'cardNumber'
      | 'openBankAdd'
      | 'bankName'
      | 'bankNumber'
      | 'reservePhone'
      | 'provName'
      | 'areaName'
      | 'tradingPwd'
    >
  >('/api/login/insertBankInfo', { ...withoutUserId, write: true }),
  bankUpdateQuery: market<MarketCardChange | null>('/api/bank/bankUpdateQuery'),
  bankUpdateLog: market<Encrypted<MarketCardReview>, { id: string }>(
    '/api/bank/bankUpdateLog',
    withoutUserId,
  ),

  /** Another card in place of the bound one: who asks, which bank, whether the card is his. */
  userVerify: market<null, Sealed<'realName' | 'cardNumber' | 'registerPhone'> & { code: string }>(
    '/api/bank/userVerify',
    { userFields: own },
  ),
  /** Only the first page of the matching branches. */
  queryBank: market<
    { data?: MarketBranch[] } | null,
    Sealed<'bankNumber' | 'realName'> & { bankProvince: string; bankCity: string; keyword: string; page: 1 }
  >('/api/bank/bankQuery', { ...withoutUserId, ...optional }),
  bankVerify: market<null, Sealed<'bankNumber' | 'realName' | 'cardNumber' | 'tradingPwd' | 'reservePhone'>>(
    '/api/bank/bankVerify',
  ),
  bankUpdate: market<null, CardChangeWish>('/api/bank/bankUpdate', { write: true }),

  /** Whether a signature can be read: under an agreement, and for another bank card. */
  verifySignature: market<null, { url: string }>('/api/znxs/verify'),
  verifyCardSignature: market<null, { url: string }>('/api/znxs/verifyInsertBank'),
  /** `content` is the address of a picture of the agreement as it was signed. */
  companyAgreementAdd: market<null, { shopId: string; content: string }>('/api/common/companyAgreementAdd', {
    write: true,
  }),
}
