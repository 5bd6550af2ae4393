/*
 * Keeps the bank card bound to each user and the requests to replace it. A request stores the old
 * and the new card and waits in review; approval binds the new card, while refusal leaves the old
 * one in place. The records live in memory and are seeded with one approved, one refused and one
 * open request.
 */
import { cardStates, type CardState } from '../../src/common/reviews'
import { day } from '../dates'
import { cardsOf } from './banks'
import type { User, createUsers } from './users'

/** The card to which a user's money is paid out. */
export interface BankCard {
  bankName: string
  branch: string
  number: string
  phone: string
}

/** A request to change the bank card, reviewed by the mall's staff. */
export interface BankCardChange {
  user: User
  at: number
  status: CardState
  reason?: string
  before: BankCard
  after: BankCard
  idCardPhoto: string
  signedImage: string
}

export function createBankCards(users: ReturnType<typeof createUsers>) {
  const bound = new Map<User, BankCard>()
  const changes: BankCardChange[] = []

  const review = (status: CardState, reason?: string) => {
    // Only open requests are touched, so earlier decisions and their reasons stay as they are.
    const open = changes.filter((change) => change.status === cardStates.inReview)
    for (const change of open) {
      change.status = status
      change.reason = reason
      if (status === cardStates.approved) bound.set(change.user, change.after)
    }
    return open.length
  }

  const records = {
    changes,
    of: (user: User) => bound.get(user),
    bind: (user: User, card: BankCard) => void bound.set(user, card),
    // Requests are appended, so the last match is the user's newest.
    lastChange: (user: User) => changes.findLast((change) => change.user === user),
    // The user must already have a bound card, because it is recorded as the one being replaced.
    change: (change: Omit<BankCardChange, 'status' | 'before'>) =>
      void changes.push({ ...change, status: cardStates.inReview, before: bound.get(change.user)! }),
    /** Each decides on all open requests and returns their number. */
    approve: () => review(cardStates.approved),
    refuse: (reason: string) => review(cardStates.refused, reason),
  }

  // Each decision applies to all open requests, so it must follow its own request directly. The
  // merchant comes last because that request stays open and a later decision would settle it too.
  for (const [name, days, decide] of [
    ['franchise', 9, records.approve],
    ['promoter', 3, () => records.refuse('手持身份证照片不清晰，请重新上传')],
    ['merchant', 1, () => {}],
  ] as const) {
    const user = users.all.find((person) => person.name === name)!
    // The first issued card becomes the bound one and the second the requested one; after
    // approval, franchise therefore holds the second.
    const [before, after] = cardsOf(user).map(({ bank, number, phone }) => ({
      bankName: bank.name,
      branch: `${bank.name}杭州湖滨支行`,
      number,
      phone,
    }))
    records.bind(user, before!)
    records.change({ user, at: Date.now() - days * day, after: after!, idCardPhoto: '', signedImage: '' })
    decide()
  }
  return records
}
