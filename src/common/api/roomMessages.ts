import type { TopGifter } from './gifts'
import type { RoomBoard, RoomCounts, RoomFigures } from './liveRooms'
import type { ExplainedGoods } from './roomGoods'

/** A gift that somebody has given. */
export interface GivenGift {
  userId: string
  userName: string
  userIco: string
  giftId: string
  giftName: string
  giftIco: string
  giftAnimationIco: string
  quantity: number
}

/** What a viewer says. */
export interface ChatText {
  message: string
  /** `userID`: the mall's office writes it. */
  extInfo: { userId: string; userID?: string; nickName: string; avatarUrl: string }
}

/** What the servers say on a room's line, each kind with its record. It travels as JSON text. */
export interface RoomNews {
  /** The goods that are being explained; without an id none are any more. */
  ztSystem: Partial<ExplainedGoods>
  giftPushMsg: GivenGift
  productRankGift: TopGifter[]
  popularity: number
  livingGiveCount: RoomCounts
  livBulletScreenStick: RoomBoard
  cancelLivBulletScreenStick: null
  /** Whether the one who reads it may no longer write. */
  silence: boolean
  /** Only for the anchor. */
  anchorRealRimeCount: RoomFigures
  liveFinish: null
  forbidStream: null
}

/** A message on the line of a live room, as people and servers write it. */
export type RoomMessage =
  | { businessID: 'normalBarrage'; data: ChatText }
  /** Of a gift that the viewer has given himself: only the servers tell the others. */
  | { businessID: 'giftPushMsg'; data: { extInfo: GivenGift } }
  | { businessID: 'systemTest'; data: { message: string } }
  | { businessID: 'giftSwitch'; data: { extInfo: { rewardSwitch: '0' | '1' } } }
  | { businessID: keyof RoomNews; data?: { message: string } }
  /** A plain text message. */
  | { text: string }
  /** What the line itself tells: somebody has come, the room is no more (5), one's own mute has changed (16). */
  | { tip: 'joined'; operatorID: string; nick: string }
  | { notice: 5 }
  | { notice: 16; muteTime: number }
