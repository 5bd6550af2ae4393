import type { OrderedGoods, OrderKind, OrderLine } from '../order'
import type { createGoods, Goods } from './goods'

/** What a franchise store has bought to sell it on: goods of its own shop, in no shopper's sight until it says so. */
export const stockOfStore = (goods: ReturnType<typeof createGoods>, shopId: string) =>
  goods.all.filter((each) => each.shopId === shopId && each.suppliedBy)

/** How it sells them on: for vouchers, in a quick sale or in a green sale. */
export function kindOfResale({ suppliedBy, productType }: Partial<Goods>): OrderKind | undefined {
  if (!suppliedBy) return undefined
  return productType === 1 ? 1 : productType === 3 ? 8 : 7
}

/** Puts what has arrived beside what the store had of it. The prices are those that it was promised with it. */
export const stockUp =
  (goods: ReturnType<typeof createGoods>, shopId: string) =>
  (lines: Pick<OrderLine, 'goods' | 'sku' | 'count'>[]) => {
    for (const { goods: supplied, sku, count } of lines) {
      const own =
        stockOfStore(goods, shopId).find(({ suppliedBy }) => suppliedBy?.goodsId === supplied.id) ??
        goods.add(bought(supplied, shopId))
      const { name, price, cost, marketPrice, picture } = sku
      const ownSku = own.skus.find((each) => each.name === name)
      if (ownSku) Object.assign(ownSku, { stock: ownSku.stock + count, price, cost, marketPrice, picture })
      else {
        const id = `${own.id}${String(own.skus.length + 1).padStart(2, '0')}`
        own.skus.push({ id, name, price, cost, marketPrice, picture, stock: count, sold: 0 })
      }
    }
  }

const bought = (supplied: OrderedGoods, shopId: string): Omit<Goods, 'id'> => ({
  ...supplied,
  shopId,
  suppliedBy: { shopId: supplied.shopId, goodsId: supplied.id },
  forStores: false,
  state: 'off',
  // The store says how its buyers get it.
  delivery: '',
  minimum: 1,
  listedAt: Date.now(),
  skus: [],
})
