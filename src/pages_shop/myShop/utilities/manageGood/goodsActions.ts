import type { MerchantGoods, ShelfState } from '@/common/api/merchantGoods'
import { getStored } from '@/common/stored'

export type GoodsAction = '编辑' | '设置库存' | '上架' | '下架' | '删除' | '配送方式'

/** Goods from a supplier: the shop decides on their shelf and their way to the buyer alone. */
export const isBought = ({ salesModeId }: MerchantGoods) => Number(salesModeId) === 4

const own: Record<ShelfState, GoodsAction[]> = {
  0: ['删除', '编辑', '上架'],
  1: ['下架', '设置库存'],
  2: [],
  3: ['编辑'],
}
const bought: Record<ShelfState, GoodsAction[]> = {
  0: ['配送方式', '上架'],
  1: ['配送方式', '下架'],
  2: ['配送方式'],
  3: ['配送方式'],
}

/** What a merchant can do with goods, the most likely last. */
export function actionsFor(goods: MerchantGoods) {
  if (!isBought(goods)) return own[goods.sold_out] ?? []
  return [1, 2].includes(Number(getStored('shopType'))) ? (bought[goods.sold_out] ?? []) : []
}
