import { EventEmitter } from 'node:events'
import { Hono } from 'hono'
import { isCurrent, roomStates } from '../../src/common/roomStates'
import { recordsOf } from '../records/recordsOf'
import { form, ok, refuse, type Call, type Environment } from '../servers'
import { begin, interrupt } from './changes'
import type { Room } from './records'
import { roomsOf } from './roomsOf'

/**
 * Signalling for the direct WebRTC connections between an anchor and the viewers. A viewer's offer waits until the
 * anchor's page polls for offers. These polls also show that the room is live.
 */
export const signalling = new Hono<Environment>()

interface Offer {
  id: string
  sdp: string
}

/** Time without a poll after which the anchor counts as disconnected. */
const pollTimeout = 12_000

const callsOf = recordsOf(
  (world) => ({
    rooms: roomsOf(world),
    offers: new Map<Room, Offer[]>(),
    events: new EventEmitter().setMaxListeners(0),
    /** Time of each anchor's last poll. */
    lastPolls: new Map<Room, number>(),
  }),
  ({ lastPolls }, now) => {
    for (const [room, at] of lastPolls) {
      if (now - at < pollTimeout) continue
      lastPolls.delete(room)
      if (room.status === roomStates.live) interrupt(room, roomStates.disconnected)
    }
  },
)
type Calls = ReturnType<typeof callsOf>

/** Resolves to the next event with this name, or to `undefined` after a timeout. */
const nextEvent = ({ events }: Calls, name: string, seconds: number) =>
  new Promise<string | undefined>((done) => {
    const end = (sdp?: string) => {
      clearTimeout(timer)
      events.off(name, end)
      done(sdp)
    }
    const timer = setTimeout(end, seconds * 1000)
    events.on(name, end)
  })

const withRoom = (answer: (c: Call, room: Room, calls: Calls) => Promise<Response>) => (c: Call) => {
  const room = roomsOf(c.var.world).byNo(c.req.param('no'))
  return room ? answer(c, room, callsOf(c.var.world)) : refuse(c, '直播间不存在', 404)
}

signalling.post(
  '/:no/call',
  withRoom(async (c, room, calls) => {
    if (room.video)
      return room.status === roomStates.live ? ok(c, { video: room.video }) : refuse(c, '主播暂时离开', 404)
    const offer = { id: crypto.randomUUID(), sdp: form(c).sdp ?? '' }
    const { offers, events, lastPolls } = calls
    // A connected anchor responds, however busy the phone is.
    const answer = nextEvent(calls, offer.id, lastPolls.has(room) ? 10 : 4)
    offers.set(room, [...(offers.get(room) ?? []), offer])
    events.emit(`offer to ${room.no}`)
    const sdp = await answer
    if (sdp) return ok(c, { sdp })
    offers.set(room, offers.get(room)?.filter((each) => each !== offer) ?? [])
    return refuse(c, '主播暂时离开', 404)
  }),
)

/** Handles a request of the room's anchor, who is identified by the stream key. */
const withAnchor = (answer: (c: Call, room: Room, calls: Calls) => Promise<Response>) =>
  withRoom(async (c, room, calls) =>
    form(c).key === room.pushKey ? answer(c, room, calls) : refuse(c, '推流地址已失效', 403),
  )

signalling.post(
  '/:no/offers',
  withAnchor(async (c, room, calls) => {
    if (!isCurrent(room.status)) return refuse(c, '直播已结束', 410)
    const { offers, lastPolls } = calls
    begin(room)
    lastPolls.set(room, Date.now())
    const { wait = 0 } = form<{ wait: number }>(c)
    if (!offers.get(room)?.length) await nextEvent(calls, `offer to ${room.no}`, wait)
    // The page has gone. Its successor gets the offers.
    if (c.req.raw.signal.aborted) return ok(c, [])
    const waiting = offers.get(room) ?? []
    offers.delete(room)
    return ok(c, waiting)
  }),
)

signalling.post(
  '/:no/answer',
  withAnchor(async (c, _, { events }) => {
    const { id = '', sdp } = form(c)
    events.emit(id, sdp)
    return ok(c)
  }),
)

/** Stores the anchor's recording for the replay. */
signalling.post(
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
