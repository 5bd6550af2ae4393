import { isRunning, roomStates } from '../../src/common/roomStates'
import { id, oneOf, text, unused } from '../accepts'
import { yuan } from '../money'
import { linesOf, paidFor } from '../records/order'
import { type Call, form, json, mall, ok, okText, platform, refuse, signedIn } from '../servers'
import { sendExplainedGoods } from './roomChannel'
import { roomsOf } from './roomsOf'
import { goodsExplained, shelfGoods } from './views'

/** The mall's part of live rooms: their goods, orders and reservations. */

const roomOf = (c: Call) => {
  const { dreamerLiveNo, roomNo } = form(c)
  return roomsOf(c.var.world).byNo(dreamerLiveNo ?? roomNo)
}

mall.post('/api/common/listAnchorGoods', json, (c) => {
  const room = roomOf(c)
  return okText(c, room ? shelfGoods(room) : [])
})
mall.post('/api/common/liveGoods/getIntroduceGoods', json, (c) => {
  const room = roomOf(c)
  return okText(c, room ? goodsExplained(room) : null)
})

/** Only one goods item is presented at a time. */
const explaining = (begins: boolean) => (c: Call) => {
  const { id } = form(c)
  const { world } = c.var
  const room = roomsOf(world).all.find(({ goods }) => goods.some((each) => each.id === id))
  if (!room) return refuse(c, '商品不存在')
  if (!isRunning(room.status)) return refuse(c, '直播已结束')
  const goods = room.goods.find((each) => each.id === id)
  if (begins) room.explained = goods
  else if (room.explained === goods) room.explained = undefined
  sendExplainedGoods(world, room)
  return ok(c)
}
platform.post('/api/common/liveGoods/beginIntroduce', explaining(true))
platform.post('/api/common/liveGoods/closeIntroduce', explaining(false))

platform.post('/api/common/liveGoods/orderStats', (c) => {
  const room = roomOf(c)
  const paid = c.var.world.orders.all.filter((order) => order.roomNo === room?.no && order.paidAt)
  return ok(c, {
    totalAmount: yuan(paid.reduce((sum, order) => sum + paidFor(linesOf(order)).cash, 0)),
    orderNumber: paid.length,
    userNumber: new Set(paid.map(({ buyer }) => buyer)).size,
  })
})

const waiting = (answer: (reservations: Set<string>, userId: string) => unknown) => (c: Call) => {
  const { id, roomId } = form(c)
  const room = roomsOf(c.var.world).all.find((each) => each.id === (roomId ?? id))
  if (room?.status !== roomStates.announced) return refuse(c, '直播已开始')
  return okText(c, answer(room.reservations, c.var.user.userId))
}
mall.post(
  '/api/live/getReservationState',
  json,
  signedIn,
  waiting((reservations, userId) => reservations.has(userId)),
)
mall.post(
  '/api/live/reservationLive',
  json,
  signedIn,
  unused({
    anchorId: id,
    anchorName: text,
    roomDescribe: text,
    roomName: text,
    roomNumber: id,
    roomTime: text,
    type: oneOf(2),
    registrationId: text,
  }),
  waiting((reservations, userId) => void reservations.add(userId)),
)
mall.post(
  '/api/live/cancelReservationLive',
  json,
  signedIn,
  waiting((reservations, userId) => void reservations.delete(userId)),
)
