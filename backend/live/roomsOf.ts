import { roomStates } from '../../src/common/roomStates'
import { day } from '../dates'
import { recordsOf } from '../records/recordsOf'
import { createRooms, type Rooms } from './records'
import { seedRooms } from './seeds'

/** Cancels announced rooms that are a day overdue. */
function cancelOverdueRooms({ all }: Rooms, now: number) {
  for (const room of all)
    if (room.status === roomStates.announced && now > (room.startsAt ?? now) + day)
      room.status = roomStates.cancelled
}

/** The live rooms of a world. */
export const roomsOf = recordsOf((world) => {
  const rooms = createRooms(world)
  seedRooms(world, rooms)
  return rooms
}, cancelOverdueRooms)
