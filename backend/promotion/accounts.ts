import { createAddresses } from '../records/addresses'
import type { BankCard } from '../records/bankCards'
import type { User } from '../records/users'
import { secretNumber } from './secretNumber'

/** A user's account in the promotion market. */
export interface Account {
  id: string
  /** The user's name in the market. */
  name: string
  user: User
  /** Identity verified by a face check; see `identityOf(user)`. */
  verified: boolean
  /** Six digits, required for withdrawals. */
  password: string
  /** Whether a partner also receives goods money for this account. */
  hasPartner: boolean
  card?: BankCard
  cardChange?: CardChange
  /** Signed promoter agreements as pictures, by enterprise. */
  agreements: Map<string, string>
  /** Large amounts can only be transferred to a company's account. */
  companyAccount?: CompanyAccount
}

/** A request to change the bank card, reviewed by the market's staff. */
export interface CardChange {
  id: string
  at: number
  /** 1 in review, 2 approved, 3 refused. */
  status: 1 | 2 | 3
  reason?: string
  before: BankCard
  after: BankCard
}

export interface CompanyAccount {
  enterpriseName: string
  bankName: string
  number: string
}

export function createAccounts() {
  const all: Account[] = []
  return {
    all,
    /** The market's own address books, by account. */
    addresses: createAddresses({}),
    byId: (id: unknown) => all.find((account) => account.id === String(id)),
    /** Returns the user's account, creating it on first use. */
    of(user: User) {
      const existing = all.find((account) => account.user === user)
      if (existing) return existing
      const account: Account = {
        id: secretNumber(),
        name: `V${user.userId}`,
        user,
        verified: false,
        password: '',
        hasPartner: false,
        agreements: new Map(),
      }
      all.push(account)
      return account
    },
  }
}
