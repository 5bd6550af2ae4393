import type { World } from '../records/world'
import { worthOf, type GivenGift, type Room } from './records'

declare module '../records/book' {
  interface Wallets {
    /** In hundredths of fire power: owners are live accounts. */
    firePower: 'recharge' | 'gift'
    /** What an anchor has earned, a bill for each of his rooms, in fen. */
    liveIncome: 'room'
  }
  interface About {
    /** The number of the live room where it happened. */
    roomNo?: string
    given?: GivenGift
  }
}

/** How much fire power a yuan buys: on an iPhone less, since its maker keeps a part. */
export const firePowerPerYuan = { android: 10, ios: 7 }
/** The anchor's part of what gifts are worth. */
export const anchorShare = 0.5

/** The giver pays with his fire power. A text refuses it. */
export const payGift = ({ book }: World, { no: roomNo }: Room, given: GivenGift) =>
  book.spend({
    owner: given.giver.id,
    wallet: 'firePower',
    kind: 'gift',
    amount: worthOf([given]),
    at: given.at,
    roomNo,
    given,
  })

/** What gifts have cost, in fen. */
export const costOf = (gifts: GivenGift[]) => worthOf(gifts) / firePowerPerYuan.android
/** What they bring the anchor, in fen. */
export const incomeOf = (gifts: GivenGift[]) =>
  gifts.reduce((sum, given) => sum + Math.floor(costOf([given]) * anchorShare), 0)

/** The room is over, and its anchor gets his part. */
export function settle({ book }: World, { owner, no, gifts, endedAt }: Room) {
  const amount = incomeOf(gifts)
  if (amount)
    book.write({ owner: owner.id, wallet: 'liveIncome', kind: 'room', amount, roomNo: no, at: endedAt })
}
