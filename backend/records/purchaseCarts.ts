import type { createGoods } from './catalogue/goods'

interface PurchaseCartLine {
  skuId: string
  count: number
}

/** What the franchise store has put aside: goods that it can buy, and some of those that have run out. */
const filled = [
  ['门店直供 苹果礼盒', 6],
  ['门店直供 五常大米', 10],
  ['门店直供 百花蜜', 1_000],
  ['门店直供 海鲜礼盒', 5],
  ['zev草本养生茶', 12],
] as const

/** What franchise stores gather before they order it. Of which kind a line is, its goods tell. */
export function createPurchaseCarts({ named }: ReturnType<typeof createGoods>) {
  const byUser = new Map<string, PurchaseCartLine[]>([
    ['1003', filled.map(([name, count]) => ({ skuId: named(name)?.skus[0]?.id ?? '', count }))],
  ])
  const of = (userId: string) => byUser.get(userId) ?? []

  return {
    of,
    find: (userId: string, skuId: string | undefined) => of(userId).find((line) => line.skuId === skuId),
    /** Adds to what is there already. */
    add(userId: string, { skuId, count }: PurchaseCartLine) {
      const line = of(userId).find((each) => each.skuId === skuId)
      if (line) line.count += count
      else byUser.set(userId, [{ skuId, count }, ...of(userId)])
    },
    remove(userId: string, skuIds: string[]) {
      byUser.set(
        userId,
        of(userId).filter(({ skuId }) => !skuIds.includes(skuId)),
      )
    },
  }
}
