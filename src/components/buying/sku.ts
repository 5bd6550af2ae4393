import type { Yuan } from '@/common/api/goods'

/** A specification as it is offered in a `<sku-choice>`, whichever server it comes from. */
export interface Sku {
  id: string
  name: string
  price: Yuan
  /** What is left of it. */
  stock: number
  picture: string
  /** The fewest pieces of an order. */
  minimum?: number
  /** It is no longer sold, whatever is left. */
  stopped?: boolean
}

/** What is wrong with a quantity; nothing when it can be had. */
export function quantityFault(quantity: number, stock: number, minimum = 1) {
  if (!Number.isInteger(quantity) || quantity < 1) return '请输入正确的购买数量'
  if (stock < minimum) return '库存不足'
  if (quantity > stock) return '大于库存数量'
  return quantity < minimum ? `起购数量为${minimum}件` : undefined
}
