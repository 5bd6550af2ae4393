import type { TopGifter } from '../../src/common/api/gifts'
import type { LiveRoom, RoomFigures } from '../../src/common/api/liveRooms'
import type { ExplainedGoods, RoomGoods } from '../../src/common/api/roomGoods'
import { timeText } from '../dates'
import { yuanNumber } from '../money'
import { lowestPrice, soldOf } from '../records/catalogue/goods'
import type { World } from '../records/world'
import { viewersOf, watchedBy, worthOf, type Room, type ShelfGoods } from './records'
import { costOf } from './wallet'

/** Live rooms in the format of the responses. */

/** "2026-05-20T16:16:00" */
export const momentOf = (time: number | undefined) => timeText(time).replace(' ', 'T')

export const roomRecord = (room: Room): LiveRoom => ({
  id: room.id,
  no: room.no,
  name: room.name,
  description: room.description,
  status: room.status,
  ownerId: room.owner.id,
  ownerName: room.owner.name,
  ownerPhoto: room.owner.avatar,
  coverUrl: room.coverUrl,
  bgUrl: room.bgUrl,
  shareUrl: room.shareUrl,
  estimateTime: momentOf(room.startsAt),
  createdTime: momentOf(room.createdAt),
  beginTime: momentOf(room.beganAt),
  endTime: momentOf(room.endedAt),
  watchNum: viewersOf(room),
  playbackStatus: room.videos.length > 0,
  videoUrls: room.videos.join(','),
})

export function figuresOf({ liveAccounts }: World, room: Room, now = Date.now()): RoomFigures {
  const { beganAt = now, endedAt = now, viewers, gifts, earlier } = room
  const people = [...viewers.values()]
  const watched = people.reduce((sum, viewer) => sum + watchedBy(viewer, now), 0)
  return {
    livingTime: endedAt - beganAt,
    watchTime: Math.round(watched / (people.length || 1)),
    watchNum: viewersOf(room),
    givNum: room.likes,
    shareNum: room.shares,
    commentNum: people.filter(({ talks }) => talks).length + earlier.talkers,
    givers: new Set(gifts.map(({ giver }) => giver)).size,
    giftNum: costOf(gifts),
    fansCount: liveAccounts.fansOf(room.owner).filter(({ at }) => at >= beganAt && at <= endedAt).length,
    reservationNum: room.reservations.size + earlier.reservations,
  }
}

/** Highest total first. */
export function topGifters({ gifts }: Room): TopGifter[] {
  const givers = [...new Set(gifts.map(({ giver }) => giver))]
  return givers
    .map((giver) => ({
      userId: giver.id,
      userName: giver.name,
      userIco: giver.avatar,
      giftFirePower: worthOf(gifts.filter((given) => given.giver === giver)),
    }))
    .sort((one, other) => other.giftFirePower - one.giftFirePower)
    .slice(0, 50)
}

const stockOf = ({ goods }: ShelfGoods) => goods.skus.reduce((sum, { stock }) => sum + stock, 0)
export const shelfGoods = (room: Room): RoomGoods[] =>
  room.goods.map((each) => ({
    id: each.id,
    productId: each.goods.id,
    productName: each.goods.name,
    imgUrl: each.goods.pictures[0] ?? '',
    price: yuanNumber(lowestPrice(each.goods)),
    count: stockOf(each),
    salesVolume: soldOf(each.goods),
    introduce: each === room.explained,
    shopId: each.goods.shopId,
  }))

export function goodsExplained({ explained }: Room): ExplainedGoods | null {
  if (!explained) return null
  const { id, goods } = explained
  return {
    id: goods.id,
    liveGoodsId: id,
    imageUrl: goods.pictures[0] ?? '',
    name: goods.name,
    price: yuanNumber(lowestPrice(goods)),
  }
}
