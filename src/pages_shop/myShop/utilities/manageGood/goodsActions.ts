import type { MerchantGoods, ShelfState } from '@/common/api/merchantGoods'
import { getStored } from '@/common/stored'

export type GoodsAction = '编辑' | '设置库存' | '上架' | '下架' | '删除' | '配送方式'

/**
 * Whether the goods were bought from a supplier. The shop can then only change their shelf state and delivery methods.
 */
export const isBought = ({ salesModeId }: MerchantGoods) => salesModeId === 4

const ownGoodsActions: Record<ShelfState, GoodsAction[]> = {
  0: ['删除', '编辑', '上架'],
  1: ['下架', '设置库存'],
  2: [],
  3: ['编辑'],
}
const boughtGoodsActions: Record<ShelfState, GoodsAction[]> = {
  0: ['配送方式', '上架'],
  1: ['配送方式', '下架'],
  2: ['配送方式'],
  3: ['配送方式'],
}

/** Actions that a merchant can take on goods. The most likely one is last. */
export function actionsFor(goods: MerchantGoods) {
  if (!isBought(goods)) return ownGoodsActions[goods.sold_out] ?? []
  return [1, 2].includes(Number(getStored('shopType'))) ? (boughtGoodsActions[goods.sold_out] ?? []) : []
}
