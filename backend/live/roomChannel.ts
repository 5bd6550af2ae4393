/*
 * Connects live rooms to their message channels. The exported functions send news from the servers
 * into a room, to all members or only to those that a filter selects. The handlers registered at
 * the end decide who may enter and speak, and keep the watch times of viewers. A user first gets a
 * signature from signatureFor, and admit later translates it back into the account. Rooms and
 * accounts are looked up again at each event, because a room can be removed while users are
 * connected.
 */
import type { RoomMessage, RoomEvents } from '../../src/common/api/roomMessages'
import { isRunning } from '../../src/common/roomStates'
import { addLines, channel } from '../lines'
import type { LiveAccount } from '../records/liveAccounts'
import { recordsOf } from '../records/recordsOf'
import type { World } from '../records/world'
import { figuresOf, goodsExplained, topGifters } from './views'
import { viewersOf, type GivenGift, type Room } from './records'
import { roomsOf } from './roomsOf'

/** The message channel of a room: comments of the users, and messages of the servers. */

export const groupOf = ({ no }: Room) => `rooms/${no}`

/** The accounts behind the signatures with which users log in to the channels of rooms. */
const signaturesOf = recordsOf(() => new Map<string, LiveAccount>())
/** Each entry to a room gets a new signature. Earlier ones stay valid. */
export function signatureFor(world: World, account: LiveAccount) {
  // The signature itself says nothing about the account. Only the map links the two, and admit
  // depends on that entry.
  const signature = crypto.randomUUID()
  signaturesOf(world).set(signature, account)
  return signature
}

type IsFor = (who: { id: string }) => boolean

const say = (world: World, room: Room, message: RoomMessage, isFor?: IsFor) =>
  channel(world, groupOf(room)).say(message, isFor)

/**
 * The news is a JSON string inside the message, so receivers have to parse it separately.
 */
export const sendNews = <Kind extends keyof RoomEvents>(
  world: World,
  room: Room,
  kind: Kind,
  news: RoomEvents[Kind],
  isFor?: IsFor,
) => say(world, room, { businessID: kind, data: { message: JSON.stringify(news) } }, isFor)

export const sendNotice = (world: World, room: Room, message: string) =>
  say(world, room, { businessID: 'systemTest', data: { message } })

/** Sends a comment of an account that is not connected to the channel. */
export function sendComment(world: World, room: Room, { id, name, avatar }: LiveAccount, message: string) {
  // Viewers are keyed by the account object, so a copy with the same id would not be found without
  // this lookup.
  const viewer = room.viewers.get(world.liveAccounts.byId(id)!)
  if (viewer) viewer.talks = true
  const extInfo = { userId: id, nickName: name, avatarUrl: avatar }
  channel(world, groupOf(room)).say({ businessID: 'normalBarrage', data: { message, extInfo } })
}

/**
 * Sends an empty object when no item is being presented.
 */
export const sendExplainedGoods = (world: World, room: Room) =>
  sendNews(world, room, 'ztSystem', goodsExplained(room) ?? {})

export const sendGiftSwitch = (world: World, room: Room) =>
  say(world, room, {
    businessID: 'giftSwitch',
    data: { extInfo: { rewardSwitch: room.takesGifts ? '1' : '0' } },
  })

/** Sends likes, viewers and popularity to all, and further figures to the anchor. */
export function sendFigures(world: World, room: Room) {
  const { givNum, totalPeople, totalPopularity } = countsOf(room)
  sendNews(world, room, 'livingGiveCount', { givNum, totalPeople, totalPopularity })
  sendNews(world, room, 'popularity', totalPopularity)
  // Keeps the detailed figures from the viewers.
  const isOwner: IsFor = ({ id }) => id === room.owner.id
  sendNews(world, room, 'anchorRealRimeCount', figuresOf(world, room), isOwner)
}

/**
 * Ten viewers, five likes and two gifts give a popularity of 30 + 5 + 40 = 75. A gift counts once,
 * whatever its quantity.
 */
export const countsOf = (room: Room) => ({
  givNum: room.likes,
  totalPeople: viewersOf(room),
  totalPopularity: viewersOf(room) * 3 + room.likes + room.gifts.length * 20,
})

/** Announces a gift to the whole room, including the giver. */
export function sendGift(world: World, room: Room, { gift, giver, quantity }: GivenGift) {
  const news = {
    userId: giver.id,
    userName: giver.name,
    userIco: giver.avatar,
    giftId: gift.id,
    giftName: gift.name,
    giftIco: gift.icon,
    giftAnimationIco: gift.animation,
    quantity,
  }
  sendNews(world, room, 'giftPushMsg', news)
  // The ranking is taken from the room, so the gift has to be recorded there before this call.
  sendNews(world, room, 'productRankGift', topGifters(room))
}

/**
 * Reaches only the affected account, with 1 for muted and 0 for released.
 */
export const sendMute = (world: World, room: Room, account: LiveAccount, isMuted: boolean) =>
  say(world, room, { notice: 16, muteTime: Number(isMuted) }, ({ id }) => id === account.id)

addLines('rooms', {
  admit(world, no, key) {
    const account = signaturesOf(world).get(key)
    // An unknown signature or a removed room yields a falsy result instead of a member.
    return account && roomsOf(world).byNo(no) && { id: account.id, name: account.name }
  },
  join({ world, name }, who) {
    const found = present(world, name, who.id)
    if (!found) return
    const { room, account } = found
    // Anchors do not count as viewers of their own room.
    if (account === room.owner) return
    const viewer = roomsOf(world).viewer(room, account)
    viewer.at = viewer.since = Date.now()
    say(world, room, { tip: 'joined', operatorID: account.id, nick: account.name })
    // Comes after the viewer is recorded, so the figures include the newcomer.
    sendFigures(world, room)
  },
  leave({ world, name, members }, who) {
    const found = present(world, name, who.id)
    const viewer = found?.room.viewers.get(found.account)
    // The user may still be watching on another phone.
    if (!viewer || members.some(({ id }) => id === who.id)) return
    // Adds the finished visit to the total. If no visit was open, this adds nothing.
    viewer.watched += Date.now() - (viewer.since ?? Date.now())
    // Without this, watchedBy would go on adding time after the viewer has left.
    viewer.since = undefined
  },
  // Returns the reason for refusing a message, or undefined to let it pass.
  speak({ world, name }, who, message: RoomMessage) {
    const found = present(world, name, who.id)
    if (!found) return '直播已结束'
    const { room, account } = found
    const kind = 'text' in message ? 'text' : 'businessID' in message && message.businessID
    // Checked before the state of the room, so the anchor can still announce the end when the room
    // no longer counts as running.
    if (kind === 'liveFinish' && account === room.owner) return undefined
    if (!isRunning(room.status)) return '直播已结束'
    if (kind === 'giftPushMsg') return undefined
    if (kind !== 'normalBarrage' && kind !== 'text') return '消息格式有误'
    // Only comments get this far, so muting does not affect the other kinds of messages.
    if (room.muted.includes(account)) return '您已被禁言'
    const viewer = room.viewers.get(account)
    // Marks the viewer as someone who has talked. The anchor normally has no viewer record, since
    // join skips the owner.
    if (viewer) viewer.talks = true
    return undefined
  },
})

/**
 * Returns the room and the account only if both still exist, so callers need a single check.
 */
function present(world: World, no: string, accountId: string) {
  const room = roomsOf(world).byNo(no)
  const account = world.liveAccounts.byId(accountId)
  return room && account && { room, account }
}
