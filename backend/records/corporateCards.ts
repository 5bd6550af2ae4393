/*
 * Keeps one bank account per user in memory, together with a daily count of changes. `bind`
 * neither checks nor raises that count: callers ask `left` first and call `count` themselves. The
 * seeded accounts therefore use up none of the day's changes.
 */
import { dayText } from '../dates'
import { banks } from './banks'
import type { User, createUsers } from './users'

/** A company's bank account, to which the money of its shop is paid out. */
export interface CorporateCard {
  bankName: string
  branch: string
  companyName: string
  number: string
}

/** Limit of changes per user and day. */
const maxChanges = 5

export function createCorporateCards(users: ReturnType<typeof createUsers>) {
  const bound = new Map<User, CorporateCard>()
  const changes = new Map<string, number>()
  // The day is part of the key, so the count starts anew each day without a reset.
  const today = (user: User) => `${user.userId} ${dayText(Date.now())}`

  const records = {
    of: (user: User) => bound.get(user),
    bind: (user: User, card: CorporateCard) => void bound.set(user, card),
    /** Remaining changes of the day. */
    left: (user: User) => maxChanges - (changes.get(today(user)) ?? 0),
    // Recovers the number used from `left` and adds one: with 3 left, 5 - 3 + 1 stores 3.
    count: (user: User) => void changes.set(today(user), maxChanges - records.left(user) + 1),
  }

  for (const [name, bank, companyName, number] of [
    ['merchant', 0, '烟台大山鲜果有限公司', '6222020200112233445'],
    ['franchise', 1, '杭州晚晴商贸有限公司', '6217000010098765432'],
    ['supplier', 2, '银川产地直供供应链有限公司', '6228480010011223344'],
    ['applicant', 3, '武汉江畔花艺有限公司', '6216610010077889900'],
  ] as const) {
    const bankName = banks[bank]!.shortName
    const user = users.all.find((person) => person.name === name)!
    records.bind(user, { bankName, branch: `${bankName}开发区支行`, companyName, number })
  }
  return records
}
