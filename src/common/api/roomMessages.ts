import type { TopGifter } from './gifts'
import type { PinnedMessage, RoomCounts, RoomFigures } from './liveRooms'
import type { ExplainedGoods } from './roomGoods'

/** A gift sent in the room. */
export interface GivenGift {
  userId: string
  /** Set when the mall's staff sent the gift. */
  userID?: string
  userName: string
  userIco: string
  giftId: string
  giftName: string
  giftIco: string
  giftAnimationIco: string
  quantity: number
}

/** A viewer's chat message. */
export interface ChatText {
  message: string
  /** `userID` is set when the mall's staff wrote the message. */
  extInfo: { userId: string; userID?: string; nickName: string; avatarUrl: string }
}

/** Messages from the servers to a room's chat group, by kind. Sent as JSON text. */
export interface RoomEvents {
  /** The goods being presented. Without an `id`, the presentation has ended. */
  ztSystem: Partial<ExplainedGoods>
  giftPushMsg: GivenGift
  productRankGift: TopGifter[]
  popularity: number
  livingGiveCount: RoomCounts
  livBulletScreenStick: PinnedMessage
  cancelLivBulletScreenStick: null
  /** Whether the receiving viewer is muted. */
  silence: boolean
  /** Sent to the anchor only. */
  anchorRealRimeCount: RoomFigures
  liveFinish: null
  forbidStream: null
}

/** A message in a live room's chat group, from users and servers. */
export type RoomMessage =
  | { businessID: 'normalBarrage'; data: ChatText }
  /** A gift sent by the viewer on this phone. Other viewers are notified by the servers. */
  | { businessID: 'giftPushMsg'; data: { extInfo: GivenGift } }
  | { businessID: 'systemTest'; data: { message: string } }
  | { businessID: 'giftSwitch'; data: { extInfo: { rewardSwitch: '0' | '1' } } }
  | { businessID: keyof RoomEvents; data?: { message: string } }
  /** A plain text message. */
  | { text: string }
  /**
   * Events of the chat group itself: a user has joined, the group was dissolved (5), the receiver's mute has changed
   * (16).
   */
  | { tip: 'joined'; operatorID: string; nick: string }
  | { notice: 5 }
  | { notice: 16; muteTime: number }
