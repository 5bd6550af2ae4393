import type { World } from '../records/world'
import { worthOf, type GivenGift, type Room } from './records'

declare module '../records/book' {
  interface Wallets {
    /** In hundredths of fire power. Owners are live accounts. */
    firePower: 'recharge' | 'gift'
    /** Income of an anchor, with one entry per room, in fen. */
    liveIncome: 'room'
  }
  interface About {
    /** The number of the live room. */
    roomNo?: string
    given?: GivenGift
  }
}

/** Fire power per yuan. It is more expensive on iPhones, because of Apple's commission. */
export const firePowerPerYuan = { android: 10, ios: 7 }
/** The anchor's share of the worth of gifts. */
export const anchorShare = 0.5

/** Pays a gift with the giver's fire power. Returns the reason when it is refused. */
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

/** Returns the price of gifts, in fen. */
export const costOf = (gifts: GivenGift[]) => worthOf(gifts) / firePowerPerYuan.android
/** Returns the anchor's income from gifts, in fen. */
export const incomeOf = (gifts: GivenGift[]) =>
  gifts.reduce((sum, given) => sum + Math.floor(costOf([given]) * anchorShare), 0)

/** Credits the anchor's income when the room has ended. */
export function settle({ book }: World, { owner, no, gifts, endedAt }: Room) {
  const amount = incomeOf(gifts)
  if (amount)
    book.write({ owner: owner.id, wallet: 'liveIncome', kind: 'room', amount, roomNo: no, at: endedAt })
}
