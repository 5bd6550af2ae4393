import { createAddresses } from '../records/addresses'
import type { BankCard } from '../records/bankCards'
import type { User } from '../records/users'
import { secretNumber } from './secretNumber'

/** Somebody of the mall, as the promotion market knows him. */
export interface Account {
  id: string
  /** What the market calls it. */
  name: string
  user: User
  /** His face has proved who he is; `identityOf(user)` tells it. */
  verified: boolean
  /** Six digits, asked for before money goes out. */
  password: string
  /** A partner takes goods money for him too. */
  hasPartner: boolean
  card?: BankCard
  cardChange?: CardChange
  /** The promoter agreements that he has signed: pictures of them, by the enterprise. */
  agreements: Map<string, string>
  /** Large amounts only go to a company's account. */
  companyAccount?: CompanyAccount
}

/** He wants another card. The market's office looks at it. */
export interface CardChange {
  id: string
  at: number
  /** 1 in review, 2 granted, 3 refused. */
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
    /** The market's own address books, by the account. */
    addresses: createAddresses({}),
    byId: (id: unknown) => all.find((account) => account.id === String(id)),
    /** Whoever comes for the first time gets one. */
    of(user: User) {
      const known = all.find((account) => account.user === user)
      if (known) return known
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
