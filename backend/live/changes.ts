import { isCurrent, isRunning, roomStates } from '../../src/common/roomStates'
import type { World } from '../records/world'
import type { Room } from './records'
import { settle } from './wallet'

/** Changes of a room's state. Each returns `false` when the room's current state does not allow the change. */

/** Starts the room, or resumes it, when the anchor's stream arrives. */
export function begin(room: Room, now = Date.now()) {
  if (!isCurrent(room.status) || room.status === roomStates.live) return false
  room.status = roomStates.live
  room.beganAt ??= now
  return true
}

export function interrupt(
  room: Room,
  status: typeof roomStates.disconnected | typeof roomStates.interrupted,
) {
  if (!isRunning(room.status)) return false
  room.status = status
  return true
}

export function finish(
  world: World,
  room: Room,
  status: typeof roomStates.ended | typeof roomStates.banned = roomStates.ended,
) {
  if (!isRunning(room.status)) return false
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
