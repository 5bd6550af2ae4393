import type { Goods } from '../goods/useGoods'
import { skusOf } from './goodsOrder'

/** Whether goods can be had now. "loading" and "lost": it is not known yet, or was asked in vain. */
export type SaleState = 'loading' | 'lost' | 'open' | 'coming' | 'soldOut' | 'over'

/** `time` tells where in its hours a flash sale stands. */
export function saleState(goods: Goods, time: 'before' | 'within' | 'after'): SaleState {
  const { visit, record, stock, stockFailed } = goods
  if (!record) return 'loading'
  if (!visit.flashSale && !stock) return stockFailed ? 'lost' : 'loading'
  if (visit.flashSale && time !== 'within') return time === 'before' ? 'coming' : 'over'
  if (!visit.flashSale && !visit.isShared && record.can_buy === 0) return 'coming'

  const isLeft = skusOf(goods).some((sku) => sku.stock > 0)
  return isLeft && isSold(goods) ? 'open' : 'soldOut'
}

/** A shop can stop the sale of ordinary goods, and leave them to a flash sale. */
function isSold({ visit, record, stock }: Goods) {
  const [first] = stock?.repository ?? []
  if (!first) return true
  return !record?.seckillQuantity && (visit.isShared || first.can_buy === 1)
}
