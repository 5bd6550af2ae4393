import type { World } from '../records/world'
import type { Room } from './records'
import { settle } from './wallet'
import { isLive } from './records'

/** What happens to a room. Each answers whether it stood where the change begins. */

/** Its anchor's pictures have come. */
export function begin(room: Room, now = Date.now()) {
  if (room.status > 3 || room.status === 1) return false
  room.status = 1
  room.beganAt ??= now
  return true
}

export function interrupt(room: Room, status: 2 | 3) {
  if (!isLive(room)) return false
  room.status = status
  return true
}

/** By its anchor, or by the portal (6). */
export function finish(world: World, room: Room, status: 4 | 6 = 4) {
  if (!isLive(room)) return false
  room.status = status
  room.beganAt ??= Date.now()
  room.endedAt = Date.now()
  room.explained = undefined
  for (const viewer of room.viewers.values()) {
    viewer.watched += viewer.since === undefined ? 0 : room.endedAt - viewer.since
    viewer.since = undefined
  }
  settle(world, room)
  return true
}
