import type { Yuan } from '@/common/api/goods'

/** A specification as it is offered in a `<sku-choice>`, whichever server it comes from. */
export interface Sku {
  id: string
  name: string
  price: Yuan
  /** What is left of it. */
  stock: number
  picture: string
}

/** What is wrong with a quantity; nothing when it can be had. */
export function quantityFault(quantity: number, stock: number) {
  if (!Number.isInteger(quantity) || quantity < 1) return '请输入正确的购买数量'
  return quantity > stock ? '大于库存数量' : undefined
}
