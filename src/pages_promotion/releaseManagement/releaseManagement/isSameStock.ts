import type { ReleasableGoods } from '@/common/api/promotionStock'

type Stock = Pick<ReleasableGoods, 'product_id' | 'price'>

/** The same product can be listed at several prices. */
export const isSameStock = (one: Stock | undefined, other: Stock | undefined) =>
  one?.product_id === other?.product_id && one?.price === other?.price
