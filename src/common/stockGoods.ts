import type { StockGoods } from './api/stockGoods'

/** How goods get to who buys them, by the ids of the ways: 1 pick-up at the shop, 2 parcel. */
export function deliveryText(ways: string | null | undefined) {
  const [first, second] = (ways ?? '').split(',')
  return second ? '物流/自提' : first === '1' ? '自提' : first === '2' ? '物流' : ''
}

/** Goods of these types are marked in lists. */
const marks: Record<string, string | undefined> = { 1: '提货劵', 3: '快消' }
export const markOf = ({ productType }: StockGoods) => marks[productType]

export const pictureOf = ({ image_url, imageUrl }: StockGoods) => image_url || imageUrl
export const isOnShelf = ({ soldOut }: StockGoods) => Number(soldOut) === 1
