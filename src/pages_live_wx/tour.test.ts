import { isCurrent, roomStates, type LiveRoomStatus } from '../common/roomStates'
import { roomsOf } from '../../backend/live/roomsOf'
import type { World } from '../../backend/records/world'
import { tour } from '../../tests/tour/tour'

const roomOf = (world: World, status: LiveRoomStatus) =>
  roomsOf(world).all.find((room) => room.status === status && (isCurrent(status) || room.videos.length))!.no

tour({
  index: {
    as: 'shopper',
    query: (world) => ({ roomNo: roomOf(world, roomStates.live) }),
    // The viewers' comments change between two readings.
    except: 'from another server',
  },
  backlive: { as: 'shopper', query: (world) => ({ roomNo: roomOf(world, roomStates.ended) }) },
  livelist: 'guest',
  searchlist: 'shopper',
  'user-center/user-center': 'shopper',
  touristIndex: {
    as: 'guest',
    stored: (world: World) => ({ visitorLiveParams: { roomNo: roomOf(world, roomStates.live) } }),
  },
})
