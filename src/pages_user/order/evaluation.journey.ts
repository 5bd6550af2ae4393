import type { Journey } from '../../../tools/journeys/journey'

/** A buyer reviews received goods. */
export default {
  as: 'shopper',
  start: '/pages_user/order/search?id=4',
  steps: [
    { fill: '请填写商品评价', with: '跑起来很轻' },
    { tap: '立即评价', risky: true },
    { tap: '去评价', beside: '云感缓震跑鞋' },
  ],
  end: '评价成功',
  made: ({ comments, goods }) => comments.of(goods.named('云感缓震跑鞋')!).map(({ text }) => text),
  isAlwaysTested: true,
  needsKeys: true,
} satisfies Journey
