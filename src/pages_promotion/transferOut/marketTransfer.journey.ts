import { marketOf } from '../../../backend/promotion/marketOf'
import { seededPassword } from '../../../backend/promotion/seeds'
import type { Journey } from '../../../tools/journeys/journey'

/** A promoter transfers goods money out of the market. */
export default {
  as: 'promoter',
  start: '/pages_promotion/transferOut/quick',
  steps: [
    { fill: '管理密码', with: seededPassword },
    { tap: /^提交$/, risky: true },
    { fill: '转出金额', with: '300' },
    { tap: '确认转出', risky: true },
    { tap: '再次确认' },
    { tap: /^转出$/ },
  ],
  end: '转出成功',
  made(world) {
    // Creates the market first, which adds earlier withdrawals.
    marketOf(world)
    return world.book.withdrawals.map(({ amount }) => amount)
  },
  isAlwaysTested: true,
} satisfies Journey
