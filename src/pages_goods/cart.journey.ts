import type { Journey } from '../../tools/journeys/journey'

/** A shopper adds goods to the cart. */
export default {
  as: 'shopper',
  start: '/pages_goods/detail?id=10001',
  steps: [{ tap: '加入购物车', risky: true }],
  end: '加入购物车成功',
  made: ({ carts }) => carts.of('1001').flatMap(({ skuId, count }) => Array<string>(count).fill(skuId)),
  needsKeys: true,
} satisfies Journey
