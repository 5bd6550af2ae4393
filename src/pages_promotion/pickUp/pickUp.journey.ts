import { marketOf } from '../../../backend/promotion/marketOf'
import type { Journey } from '../../../tools/journeys/journey'

/** A promoter requests delivery of a box. */
export default {
  as: 'promoter',
  start: '/pages_promotion/pickUp/list',
  steps: [
    { tap: '确认提货', risky: true },
    { on: '/pages_promotion/pickUp/apply', tap: '确认', risky: true },
    { tap: '申请提货', beside: '五常稻花香大米' },
  ],
  end: '提货申请成功',
  made: (world) => marketOf(world).pickUps.map(({ goods, count }) => [goods.id, count]),
  isAlwaysTested: true,
} satisfies Journey
