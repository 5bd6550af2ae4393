import type { Encrypted } from '../cipher'
import type { CardState } from '../reviews'
import { market, withoutUserId } from './endpoint'

/** A user's account in the promotion market. Sent as one encrypted string. */
export interface MarketAccount {
  id: string
  phone: string
  userName?: string
  headAdd?: string
  /** 2 when verified by a face check. */
  auditStatus?: number
  /** Not empty when a management password is set. */
  tradingPwd?: string
  bankNumber?: string
  bankName?: string
  realName?: string
  cardNumber?: string
  cardFrontImageUrl?: string
  cardBackImageUrl?: string
}

/** The latest request to change the bank card. */
export interface MarketCardChange {
  id: string
  auditStatus?: CardState
}

/** The result of a request to change the bank card. Sent as one encrypted string. */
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

const withAccounts = ({ accounts }: { accounts: string }) => ({ accounts })
/** Fields that are encrypted one by one. */
type Sealed<Name extends string> = Record<Name, string | undefined>

interface NewPassword extends Sealed<'pwdo' | 'pwdt'> {
  /** The SMS code. */
  noteNum: string
}

/** A bank and one of its branches. */
export interface MarketBranch {
  bank: string
  lName: string
}

export interface CardChangeRequest extends Sealed<'bankNumber' | 'realName' | 'cardNumber' | 'reservePhone'> {
  bankName: string
  bankProvince: string
  bankCity: string
  bankProvinceCode: string
  bankCityCode: string
  openBankAdd: string
  /** URLs of the user's photo with the identity card, and of the signature. */
  cardImg: string
  signImg: string
  reason: string
}

export const promotionAccountApi = {
  queryUserByAccounts: market<Encrypted<Partial<MarketAccount>> | null>('/api/login/queryUserByAccounts', {
    userFields: withAccounts,
  }),

  /** Starts a face verification and returns its id. */
  startFaceCheck: market<string, { metaInfo: string }>('/api/login/RealPersonAuthentication'),
  describeFaceCheck: market<null, { CertifyId: string }>('/api/login/DescribeFaceVerify'),

  insertTradingPwd: market<null, NewPassword>('/api/login/insertTradingPwd', {
    userFields: withAccounts,
    write: true,
  }),
  updateTradingPwd: market<null, NewPassword>('/api/login/updateTradingPwd', {
    userFields: withAccounts,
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

  /** Steps to change the bound card: verify the user, find the bank's branch, check the card, submit. */
  userVerify: market<null, Sealed<'realName' | 'cardNumber' | 'registerPhone'> & { code: string }>(
    '/api/bank/userVerify',
    { userFields: withAccounts },
  ),
  /** Returns only the first page of matching branches. */
  queryBank: market<
    { data?: MarketBranch[] } | null,
    Sealed<'bankNumber' | 'realName'> & { bankProvince: string; bankCity: string; keyword: string; page: 1 }
  >('/api/bank/bankQuery', withoutUserId),
  bankVerify: market<null, Sealed<'bankNumber' | 'realName' | 'cardNumber' | 'tradingPwd' | 'reservePhone'>>(
    '/api/bank/bankVerify',
  ),
  bankUpdate: market<null, CardChangeRequest>('/api/bank/bankUpdate', { write: true }),

  /** Whether a signature is legible: on an agreement, and on a request to change the bank card. */
  verifySignature: market<null, { url: string }>('/api/znxs/verify'),
  verifyCardSignature: market<null, { url: string }>('/api/znxs/verifyInsertBank'),
  /** `content` is the URL of a picture of the signed agreement. */
  companyAgreementAdd: market<null, { shopId: string; content: string }>('/api/common/companyAgreementAdd', {
    write: true,
  }),
}
