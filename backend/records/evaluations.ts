import { orderStates } from '../../src/common/orders/states'
import type { createCatalogue } from './catalogue'
import type { Comment } from './catalogue/comments'
import { evaluate, type Order, type ShopOrder } from './order'

/** Saves the buyer's review of a shop's order as a comment on each of the goods that were not refunded. */
export function judge(
  { goods, comments }: Pick<ReturnType<typeof createCatalogue>, 'goods' | 'comments'>,
  { buyer }: Order,
  shop: ShopOrder,
  said: Pick<Comment, 'stars' | 'text' | 'pictures'>,
) {
  if (!evaluate(shop)) return false
  const nickname = `${buyer.nickname.slice(0, 1)}**${buyer.nickname.slice(-1)}`
  for (const { goods: bought, state } of shop.lines) {
    const judged = state === orderStates.refunded ? undefined : goods.byId(bought.id)
    if (judged) comments.add(judged, { ...said, nickname, avatar: buyer.avatar, orderId: shop.id })
  }
  return true
}
