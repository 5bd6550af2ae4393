import type { createGoods } from './catalogue/goods'

interface PurchaseCartLine {
  skuId: string
  count: number
}

/** Initial content of the franchise store's cart: available goods, and some that are sold out. */
const filled = [
  ['门店直供 苹果礼盒', 6],
  ['门店直供 五常大米', 10],
  ['门店直供 百花蜜', 1_000],
  ['门店直供 海鲜礼盒', 5],
  ['zev草本养生茶', 12],
] as const

/** Purchase carts of franchise stores. The kind of a line follows from its goods. */
export function createPurchaseCarts({ named }: ReturnType<typeof createGoods>) {
  const byUser = new Map<string, PurchaseCartLine[]>([
    ['1003', filled.map(([name, count]) => ({ skuId: named(name)?.skus[0]?.id ?? '', count }))],
  ])
  const of = (userId: string) => byUser.get(userId) ?? []

  return {
    of,
    find: (userId: string, skuId: string | undefined) => of(userId).find((line) => line.skuId === skuId),
    /** Adds to the quantity that is already in the cart. */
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
