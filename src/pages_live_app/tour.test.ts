import { roomsOf } from '../../backend/live/records'
import { tour } from '../../tests/tour/tour'

tour({
  live_list: 'guest',
  'livereport/index?userId=L5001&nickName=大山果园': 'shopper',
  live_room: {
    as: 'shopper',
    query: (world) => ({ no: roomsOf(world).all.find(({ status }) => status === 1)!.no }),
  },
})
