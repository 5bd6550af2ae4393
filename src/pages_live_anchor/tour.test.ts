import { roomStates } from '../common/roomStates'
import { roomsOf } from '../../backend/live/roomsOf'
import { roomRecord } from '../../backend/live/views'
import type { World } from '../../backend/records/world'
import { tour } from '../../tests/tour/tour'

const ended = (world: World) => {
  const { all } = roomsOf(world)
  return all.find(({ status, owner }) => status === roomStates.ended && owner.user)!
}

tour({
  'anchorCenter/index': 'merchant',
  'anchorCenter/createLiveRoom': 'merchant',
  'anchorCenter/anchor_editInformation': 'merchant',
  'anchorCenter/anchor_myFans': 'merchant',
  'anchorCenter/anchor_agreements': 'merchant',
  'anchorCenter/live_records': 'merchant',
  'anchorCenter/live_viewer': { as: 'merchant', query: (world) => ({ id: ended(world).no }) },
  'anchorCenter/live_data': { as: 'merchant', handed: (world) => roomRecord(ended(world)) },
  'anchorCenter/liveSummary': {
    as: 'merchant',
    query: (world) => ({ no: ended(world).no, ownerId: ended(world).owner.id }),
  },
  'livereport/index': {
    as: 'merchant',
    handed: () => ({ userId: 'L5001', nickName: '大山果园', message: '便宜卖' }),
  },
})
