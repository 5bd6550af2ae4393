import { marketOf } from '../../../backend/promotion/marketOf'
import type { Journey } from '../../../tools/journeys/journey'

/** A promoter releases all units of some goods for sale. */
export default {
  as: 'promoter',
  start: '/pages_promotion/releaseManagement/releaseManagement',
  steps: [
    { tap: /^提交$/, risky: true },
    { tap: '一键发布', beside: '五常稻花香大米' },
  ],
  end: '发布中',
  made: (world) =>
    marketOf(world)
      .listings.filter(({ owner }) => owner)
      .map(({ goods, count }) => [goods.id, count]),
} satisfies Journey
