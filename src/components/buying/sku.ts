import type { Yuan } from '@/common/api/goods'

/** A specification in the format of `<sku-choice>`, independent of the server. */
export interface Sku {
  id: string
  name: string
  price: Yuan
  /** Units in stock. Undefined when unknown, which does not mean that the goods are sold out. */
  stock?: number
  picture: string
  /** The minimum quantity of an order. */
  minimum?: number
  /** No longer sold, regardless of the stock. */
  stopped?: boolean
}

/** Whether nothing is left, as far as the server says. */
export const isOutOfStock = ({ stock = 1 }: Pick<Sku, 'stock'>) => stock <= 0

/** Returns what is wrong with a quantity, or undefined when it can be bought. */
export function quantityFault(quantity: number, stock = Infinity, minimum = 1) {
  if (!Number.isInteger(quantity) || quantity < 1) return '请输入正确的购买数量'
  if (stock < minimum) return '库存不足'
  if (quantity > stock) return '大于库存数量'
  return quantity < minimum ? `起购数量为${minimum}件` : undefined
}
