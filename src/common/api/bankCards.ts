import type { Encrypted } from '../cipher'
import type { CardState } from '../reviews'
import { json, mall, mall2, mallOnce, post, withLoading } from './endpoint'
import { openPaths } from './openPaths'

export interface Bank {
  superBankCode: string
  shortName: string
}

/** The bank card that receives the user's payouts. */
export interface BoundBankCard {
  bank_name: string
  open_branch_bank: string
  bank_card_code: string
  /** The phone number registered with the bank. */
  phone: string
  real_name: string
  card_id: string
}

/** A payout card typed in by the user, for restaurants and live income. */
export interface PayoutCard {
  realName: string
  idCardNo: string
  branch: string
  bank: string
  bankCardNo: string
  reservePhone: string
}

/** The new card in a request to change the bound one. */
interface CheckedCard {
  bankCardNumber: string
  bankName: string
  idNumber: string
  openBranch: string
  phone: string
  realName: string
}

export interface BankCardChangeRecord {
  /** 1 in review, 2 approved, 3 refused. */
  reviewStatus: CardState
  createdTime: string
  failedReason: string | null
  oldBankName: string
  oldOpenBranch: string
  oldBankCardNumber: string
  newBankName: string
  newOpenBranch: string
  newBankCardNumber: string
}

/** Lookups while a form is filled in: short timeout, no loading cover. */
const lookUp = { ...json, timeout: 6000 }
const check = { ...lookUp, ...withLoading }

export const bankCardsApi = {
  queryBankList: mall2<Bank[]>('/api/common/shop/queryBankList'),
  queryBoundCard: mall2<Encrypted<BoundBankCard> | null>(openPaths.account.queryBoundCard),
  /** All fields are encrypted. */
  bindUnionPayWithCheckCorp: mall<
    null,
    Record<'acctOpenBranchName' | 'openBranchNank' | 'memberAcctNo' | 'mobile', string | undefined>
  >('/api/shop/bindUnionPayWithCheckCorp'),

  /** Steps to change the bound card: verify the user, find the bank and branch, check the card, submit. */
  verifyIdentity: mallOnce<null, { code: string; idNumber: string; phone: string; realName: string }>(
    '/pa-member/identity-verify',
    check,
  ),
  queryBankInfo: mall<{ bankName: string; bankId: string }, { bankCardNumber: string }>(
    '/pa-member/query/bank-info',
    lookUp,
  ),
  listOpenBranches: mall<
    { openBranchNameList: string[] } | null,
    { bankId: string; province: string; city: string }
  >('/pa-member/query/open-branch/list', lookUp),
  checkBankCard: mall<null, CheckedCard>('/pa-member/update/bind-bank-card/check', check),
  commitBankCard: mall<
    null,
    { applyReason: string; idCardPhoto: string; signedImage: string; param: CheckedCard }
  >('/pa-member/commit', { ...json, ...withLoading }),
  latestApplyRecord: mall2<BankCardChangeRecord | null>('/pa-member/query/latest/apply-record'),

  /** The user's bank accounts. */
  queryBankInfoList: post<unknown, object | void>('/api/query/omryBankInfoList', json),
}
