import type { LiveAccount } from '../signIn/user'
import { json, accountIdAs, portal, portalOnce, postOnce } from './endpoint'
import type { PlacedOrder } from './ordering'

/** A gift for anchors. Values are in hundredths of fire power. */
export interface LiveGift {
  id: string
  giftName: string
  giftIco: string
  /** An animation of it for the whole screen, if there is one. */
  giftAnimationIco: string
  giftFirepower: number
}

/** One that the viewer has. It was bought as goods: `extGiftNo` is the goods item, `giftPrice` in fen. */
export interface OwnedGift extends Omit<LiveGift, 'id' | 'giftFirepower'> {
  giftId: string
  unitFirePower: number
  quantity: number
  giftPrice?: number
  extGiftNo?: string
  extGiftRepositoryId?: string
}

/** The most generous come first. */
export interface TopGifter {
  userId: string
  userName: string
  userIco: string
  giftFirePower: number
}

interface Giving {
  giftId: string
  giftName: string
  giftIco: string
  giftAnimationIco: string
  giftFirepower: number
  quantity: 1
  ownerId: string
  ownerName: string
  roomNo: string
  roomName: string
  sourceType: 'app'
}

interface GiftOrder {
  quantity: number
  productId: string
  repositoryId: string
  anchorId: string
  roomNumber: string
}

const asGiver = {
  userFields: ({ accountId, accountName, accountAvatar }: LiveAccount) => ({
    userId: accountId,
    userName: accountName,
    userIco: accountAvatar,
  }),
}

/** Gifts in live rooms. */
export const giftsApi = {
  listGifts: portal<LiveGift[] | null>('/portal/api/gift/list', { quiet: true }),
  listOwnedGifts: portal<OwnedGift[] | null>('/portal/api/gift/backpack/list', accountIdAs('userId')),
  /** Gives what fire power is left. */
  giveGift: portalOnce<{ firepowerBalance: number } | null, Giving & { ownerPhoto: string }>(
    '/portal/api/gift/give',
    asGiver,
  ),
  /** Gives how many of them are left. */
  giveOwnedGift: portalOnce<{ giftId: string; giftNumber: number } | null, Giving>(
    '/portal/api/gift/backpack/give',
    asGiver,
  ),
  getTopRankingList: portal<TopGifter[] | null, { ownerId: string; roomNo: string }>(
    '/portal/api/rankings/getTopRankingList',
    { quiet: true },
  ),
  /** Orders gifts that are sold as goods. */
  createGiftOrder: postOnce<PlacedOrder, GiftOrder>('/api/live/createGiftOrder', json),
}
