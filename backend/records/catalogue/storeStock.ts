import type { OrderedGoods, OrderKind, OrderLine } from '../order'
import type { createGoods, Goods } from './goods'

/** Goods that a franchise store has bought for resale. Hidden from shoppers until the store puts them on sale. */
export const stockOfStore = (goods: ReturnType<typeof createGoods>, shopId: string) =>
  goods.all.filter((each) => each.shopId === shopId && each.suppliedBy)

/** The kind of order in which a store resells its goods: for vouchers, as a quick sale or as a green sale. */
export function kindOfResale({ suppliedBy, productType }: Partial<Goods>): OrderKind | undefined {
  if (!suppliedBy) return undefined
  return productType === 1 ? 1 : productType === 3 ? 8 : 7
}

/** Adds received goods to the store's stock, at the prices set by the supplier. */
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
  // The store sets the delivery methods itself.
  delivery: '',
  minimum: 1,
  listedAt: Date.now(),
  skus: [],
})
