import type { Journey } from '../../../tools/journeys/journey'

/** A salesperson requests a purchase of sold goods. */
export default {
  as: 'promoter',
  start: '/pages_my_sales/purchasePendingOrder',
  steps: [{ tap: '确认进货', risky: true }, { tap: '直接进货' }],
  end: '进货成功',
  made: ({ quickSales }) => quickSales.purchases.map(({ line }) => [line.goods.name, line.count]),
} satisfies Journey
