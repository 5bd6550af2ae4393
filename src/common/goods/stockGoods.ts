import type { StockGoods } from '../api/stockGoods'
import { goodsKinds, kindNumbered } from './goodsKinds'

/** Text for the delivery methods: 1 pick-up at the shop, 2 parcel. */
export function deliveryText(ways: string | null | undefined) {
  const [first, second] = (ways ?? '').split(',')
  return second ? '物流/自提' : first === '1' ? '自提' : first === '2' ? '物流' : ''
}

/** The server's code for the kind of goods. */
export const typeOf = ({ productType, product_type }: Pick<StockGoods, 'productType' | 'product_type'>) =>
  productType ?? product_type

/** Label of goods in lists; most goods have none. */
export function markOf(goods: Pick<StockGoods, 'productType' | 'product_type'>) {
  const kind = kindNumbered('stock', typeOf(goods))
  return kind && kind !== 'green' ? goodsKinds[kind].tag : undefined
}

export const pictureOf = ({ image_url, imageUrl }: Pick<StockGoods, 'image_url' | 'imageUrl'>) =>
  image_url || imageUrl
export const isOnShelf = ({ soldOut }: StockGoods) => soldOut === 1
