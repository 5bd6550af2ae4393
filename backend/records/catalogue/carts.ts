import type { createGoods } from './goods'

export interface CartLine {
  skuId: string
  count: number
}

/**
 * Initial content of the shopper's cart: available goods, and one example of each kind that can no longer be bought.
 */
const filled = [
  ['烟台红富士苹果', 1],
  ['赣南脐橙', 2],
  ['五常稻花香大米', 1],
  ['赤霞干红葡萄酒', 1],
  ['云感缓震跑鞋', 1],
  ['260克重磅纯棉T恤', 2],
  ['西州蜜瓜', 1],
  ['广式莲蓉月饼', 1],
  ['草编遮阳帽', 1],
  ['舟山鱿鱼须', 1],
  ['骏枣夹核桃仁', 12],
  ['电动功能沙发', 1],
] as const

export function createCarts({ named, bySku }: ReturnType<typeof createGoods>) {
  const byUser = new Map<string, CartLine[]>()
  byUser.set(
    '1001',
    filled.map(([name, count]) => ({ skuId: named(name)?.skus[0]?.id ?? '', count })),
  )
  /** Deleted specifications disappear from all carts. */
  function of(userId: string) {
    const lines = (byUser.get(userId) ?? []).filter(({ skuId }) => bySku(skuId))
    byUser.set(userId, lines)
    return lines
  }
  return {
    of,
    /** Removes specifications, for example after an order. */
    remove(userId: string, skuIds: string[]) {
      byUser.set(
        userId,
        of(userId).filter((line) => !skuIds.includes(line.skuId)),
      )
    },
  }
}
