/*
 * Turns the time since a room's last pass into whole simulated seconds and draws random events for
 * them. Each world has one `Audience`, whose `simulatedUntil` map carries the clock of every
 * watched room from one pass to the next. A pass picks the rooms to simulate, `simulate` works out
 * the seconds, and the smaller functions change the room and send the result to its channel. All
 * draws share one number source with a fixed seed, so an added or removed draw shifts those after
 * it.
 */
import { roomStates } from '../../src/common/roomStates'
import { channel } from '../lines'
import { numbersFrom } from '../records/catalogue/chance'
import type { LiveAccount } from '../records/liveAccounts'
import { recordsOf } from '../records/recordsOf'
import type { World } from '../records/world'
import { begin } from './changes'
import { gifts } from './giftList'
import { groupOf, sendComment, sendExplainedGoods, sendFigures, sendGift } from './roomChannel'
import type { Room } from './records'
import { roomsOf } from './roomsOf'

/** Simulates an audience in rooms of simulated hosts while a user watches: comments, likes and gifts. */

const comments = `
主播好！第一次来
这个怎么卖呀
已经买过两次了，孩子爱吃
新疆包邮吗？
声音好清楚
刚下单，什么时候发货
关注了关注了
这价格比我们菜市场还便宜
主播讲讲保存方法
给我妈也来一箱
看着就新鲜
哈哈哈哈笑死我了
有没有小份的
上次买的收到了，包装很用心
优惠券在哪里领
讲一下3号链接
风景真好，想去看看
老家就是这里的，想家了
主播辛苦了，喝口水吧
能自提吗
家里老人说很甜
镜头拉近一点看看
来晚了，刚才讲了什么
冲冲冲
`
  .trim()
  .split('\n')

interface Audience {
  world: World
  random: (from: number, to: number) => number
  accounts: LiveAccount[]
  /** Time up to which each room has been simulated. */
  simulatedUntil: Map<Room, number>
  /** Set by a switch: 50 comments, 20 likes and 5 gifts per second. */
  isRushing: boolean
}

export const audienceOf = recordsOf(
  (world): Audience => ({
    world,
    random: numbersFrom(7),
    accounts: world.liveAccounts.all.filter(({ user, type }) => !user && !type),
    simulatedUntil: new Map(),
    isRushing: false,
  }),
  (audience, now) => {
    // Forgetting an unwatched room restarts its clock at the next visit, so no backlog of comments
    // arrives. Rooms without a video get an audience during a rush only.
    for (const room of roomsOf(audience.world).all) {
      const isWatched = channel(audience.world, groupOf(room)).members.length > 0
      if (isWatched && (room.video || audience.isRushing)) simulate(audience, room, now)
      else audience.simulatedUntil.delete(room)
    }
  },
)

/** Time until a simulated host returns after a disconnection. */
const absence = 12_000

function simulate(audience: Audience, room: Room, now: number) {
  const { world, simulatedUntil, random } = audience
  const since = simulatedUntil.get(room) ?? now
  simulatedUntil.set(room, since)
  // While the room is disconnected its entry stays at the last simulated moment, so the difference
  // measures the absence.
  if (room.status === roomStates.disconnected && now - since > absence) begin(room)
  // At most five seconds are made up for: 2,700 ms give 2, and 12,500 ms after an absence give 5.
  const seconds = Math.min(Math.floor((now - since) / 1000), 5)
  // Returning before the clock moves lets short passes add up to a full second.
  if (room.status !== roomStates.live || !seconds) return
  simulatedUntil.set(room, now)
  for (let second = 0; second < seconds; second++) {
    if (audience.isRushing) rush(audience, room)
    else if (random(1, 3) === 1) comment(audience, room)
    if (random(1, 14) === 1) give(audience, room)
  }
  // The chance grows with the seconds covered, and from four seconds on the test always passes.
  if (audience.isRushing || random(1, 4) <= seconds) {
    room.likes += random(1, 9)
    sendFigures(world, room)
  }
  if (random(1, 40) <= seconds) explainNext(world, room)
}

function rush(audience: Audience, room: Room) {
  for (let count = 0; count < 50; count++) comment(audience, room)
  for (let count = 0; count < 5; count++) give(audience, room)
  room.likes += 20
}

function comment({ world, accounts, random }: Audience, room: Room) {
  sendComment(
    world,
    room,
    accounts[random(0, accounts.length - 1)]!,
    comments[random(0, comments.length - 1)]!,
  )
}

function give({ world, accounts, random }: Audience, room: Room) {
  // Unless the inner draw is 0, the choice stays within the seven cheapest gifts. A 0 extends it
  // to index 9, so the last two gifts in the list are not drawn.
  const gift = gifts[random(0, random(0, 5) ? 6 : 9)]!
  const given = { gift, giver: accounts[random(0, accounts.length - 1)]!, quantity: 1, at: Date.now() }
  room.gifts.push(given)
  sendGift(world, room, given)
}

function explainNext(world: World, room: Room) {
  if (!room.video) return
  // With nothing explained yet the index is -1, so the first goods come next; after the last ones
  // it wraps to 0. An empty list gives NaN and so `undefined`.
  const at = room.goods.findIndex((goods) => goods === room.explained)
  room.explained = room.goods[(at + 1) % room.goods.length]
  sendExplainedGoods(world, room)
}
