import type { LiveAccount } from '../signIn/user'
import { json, accountIdAs, portal, portalOnce, postOnce } from './endpoint'
import type { CreatedOrder } from './ordering'
import { openPaths } from './openPaths'

/** A gift for anchors. `giftFirepower` is in hundredths of fire power. */
export interface LiveGift {
  id: string
  giftName: string
  giftIco: string
  /** A full-screen animation, if the gift has one. */
  giftAnimationIco: string
  giftFirepower: number
  /** Only for gifts that are sold as goods: the goods' id. */
  extGiftNo?: string
  extGiftRepositoryId?: string
  /** In fen. */
  giftPrice?: number
}
/** A gift that is sold as goods. Once bought, it is in the viewer's backpack. */
export type GiftGoods = LiveGift & { extGiftNo: string }
export const isGiftGoods = (gift: LiveGift): gift is GiftGoods => Boolean(gift.extGiftNo)

/** A gift in the viewer's backpack. `unitFirePower` is in hundredths. */
export interface OwnedGift extends Pick<LiveGift, 'giftName' | 'giftIco' | 'giftAnimationIco'> {
  giftId: string
  unitFirePower: number
  quantity: number
}

/** Lists start with the highest amount. */
export interface TopGifter {
  userId: string
  userName: string
  userIco: string
  giftFirePower: number
}

/** A gift that is given to an anchor. */
export interface Giving {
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

export interface GiftOrder {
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
  listOwnedGifts: portal<OwnedGift[] | null>(openPaths.live.listOwnedGifts, accountIdAs('userId')),
  /** Returns the remaining fire power. */
  giveGift: portalOnce<{ firepowerBalance: number } | null, Giving & { ownerPhoto: string }>(
    openPaths.live.giveGift,
    asGiver,
  ),
  /** Returns how many of these gifts are left. */
  giveOwnedGift: portalOnce<{ giftId: string; giftNumber: number } | null, Giving>(
    openPaths.live.giveOwnedGift,
    asGiver,
  ),
  getTopRankingList: portal<TopGifter[] | null, { ownerId: string; roomNo: string }>(
    '/portal/api/rankings/getTopRankingList',
    { quiet: true },
  ),
  /** Orders gifts that are sold as goods. */
  createGiftOrder: postOnce<CreatedOrder, GiftOrder>(openPaths.orders.createGiftOrder, json),
}
