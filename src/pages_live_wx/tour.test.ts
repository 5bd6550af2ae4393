import { roomsOf } from '../../backend/live/roomsOf'
import type { World } from '../../backend/records/world'
import { tour } from '../../tests/tour/tour'

const roomOf = (world: World, status: number) =>
  roomsOf(world).all.find((room) => room.status === status && (status < 4 || room.videos.length))!.no

tour({
  index: { as: 'shopper', query: (world) => ({ roomNo: roomOf(world, 1) }) },
  backlive: { as: 'shopper', query: (world) => ({ roomNo: roomOf(world, 4) }) },
  livelist: 'guest',
  searchlist: 'shopper',
  'user-center/user-center': 'shopper',
  touristIndex: {
    as: 'guest',
    stored: (world: World) => ({ visitorLiveParams: { roomNo: roomOf(world, 1) } }),
  },
})
