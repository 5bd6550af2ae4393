import type { Goods } from '../goods/useGoods'
import { skusOf } from './goodsOrder'
import { isOutOfStock } from './sku'

/** Whether goods can be bought now. "loading" and "lost" mean that this is not known yet, or could not be loaded. */
export type SaleState = 'loading' | 'lost' | 'open' | 'coming' | 'soldOut' | 'over'

/** `time` is the current time relative to the hours of a flash sale. */
export function saleState(goods: Goods, time: 'before' | 'within' | 'after'): SaleState {
  const { visit, record, stock, stockFailed } = goods
  if (!record) return 'loading'
  if (!visit.flashSale && !stock) return stockFailed ? 'lost' : 'loading'
  if (visit.flashSale && time !== 'within') return time === 'before' ? 'coming' : 'over'
  if (!visit.flashSale && !visit.isShared && record.can_buy === 0) return 'coming'

  const isLeft = !skusOf(goods).every(isOutOfStock)
  return isLeft && isSold(goods) ? 'open' : 'soldOut'
}

/** A shop can stop the regular sale of goods and sell them only in a flash sale, or in its live rooms. */
function isSold({ visit, record, stock }: Goods) {
  const [first] = stock?.repository ?? []
  if (!first) return true
  return !record?.seckillQuantity && (visit.isShared || visit.isInRoom || first.can_buy === 1)
}
