import { EventEmitter } from 'node:events'
import { Hono } from 'hono'
import { isCurrent, roomStates } from '../../src/common/roomStates'
import { recordsOf } from '../records/recordsOf'
import { form, ok, refuse, type Call, type Environment } from '../servers'
import { begin, interrupt } from './changes'
import type { Room } from './records'
import { roomsOf } from './roomsOf'

/**
 * Brings an anchor and his viewers together: they send each other pictures and sound themselves. A viewer's offer
 * waits for the anchor, whose page asks for offers time and again; by that the room is known to be live.
 */
export const introductions = new Hono<Environment>()

interface Offer {
  id: string
  sdp: string
}

/** For how long nobody misses an anchor who asks no more. */
const patience = 12_000

const callsOf = recordsOf(
  (world) => ({
    rooms: roomsOf(world),
    offers: new Map<Room, Offer[]>(),
    news: new EventEmitter().setMaxListeners(0),
    /** When anchors have asked last. */
    asked: new Map<Room, number>(),
  }),
  ({ asked }, now) => {
    for (const [room, at] of asked) {
      if (now - at < patience) continue
      asked.delete(room)
      if (room.status === roomStates.live) interrupt(room, roomStates.disconnected)
    }
  },
)
type Calls = ReturnType<typeof callsOf>

/** What is told under a name within some seconds, if anything is. */
const heard = ({ news }: Calls, name: string, seconds: number) =>
  new Promise<string | undefined>((done) => {
    const end = (sdp?: string) => {
      clearTimeout(timer)
      news.off(name, end)
      done(sdp)
    }
    const timer = setTimeout(end, seconds * 1000)
    news.on(name, end)
  })

const withRoom = (answer: (c: Call, room: Room, calls: Calls) => Promise<Response>) => (c: Call) => {
  const room = roomsOf(c.var.world).byNo(c.req.param('no'))
  return room ? answer(c, room, callsOf(c.var.world)) : refuse(c, '直播间不存在', 404)
}

introductions.post(
  '/:no/call',
  withRoom(async (c, room, calls) => {
    if (room.video)
      return room.status === roomStates.live ? ok(c, { video: room.video }) : refuse(c, '主播暂时离开', 404)
    const offer = { id: crypto.randomUUID(), sdp: form(c).sdp ?? '' }
    const { offers, news, asked } = calls
    // An anchor who is there answers, however busy his phone is.
    const answer = heard(calls, offer.id, asked.has(room) ? 10 : 4)
    offers.set(room, [...(offers.get(room) ?? []), offer])
    news.emit(`offer to ${room.no}`)
    const sdp = await answer
    if (sdp) return ok(c, { sdp })
    offers.set(room, offers.get(room)?.filter((each) => each !== offer) ?? [])
    return refuse(c, '主播暂时离开', 404)
  }),
)

/** Only the anchor knows the key. */
const withAnchor = (answer: (c: Call, room: Room, calls: Calls) => Promise<Response>) =>
  withRoom(async (c, room, calls) =>
    form(c).key === room.pushKey ? answer(c, room, calls) : refuse(c, '推流地址已失效', 403),
  )

introductions.post(
  '/:no/offers',
  withAnchor(async (c, room, calls) => {
    if (!isCurrent(room.status)) return refuse(c, '直播已结束', 410)
    const { offers, asked } = calls
    begin(room)
    asked.set(room, Date.now())
    const { wait = 0 } = form<{ wait: number }>(c)
    if (!offers.get(room)?.length) await heard(calls, `offer to ${room.no}`, wait)
    // Offers are for the page that has come since this one left.
    if (c.req.raw.signal.aborted) return ok(c, [])
    const waiting = offers.get(room) ?? []
    offers.delete(room)
    return ok(c, waiting)
  }),
)

introductions.post(
  '/:no/answer',
  withAnchor(async (c, _, { news }) => {
    const { id = '', sdp } = form(c)
    news.emit(id, sdp)
    return ok(c)
  }),
)

/** What the anchor's phone has recorded, to be watched again. */
introductions.post(
  '/:no/video',
  withAnchor(async (c, room) => {
    const [video] = c.var.files
    if (!video) return refuse(c, '没有录像')
    const name = `${crypto.randomUUID()}.webm`
    c.var.world.uploads.set(name, video)
    room.videos.push(`/files/uploads/${name}`)
    return ok(c)
  }),
)
