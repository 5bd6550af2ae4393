import { computed, reactive } from 'vue'
import { decimalMath, roundTo } from '@/common/decimal'
import type { LineInCart, ShopInCart } from './useCart'

export type Marks = ReturnType<typeof useMarks>

/** The selected lines of a cart, to be bought or removed. Only lines that pass `counts` can be selected. */
export function useMarks(all: () => ShopInCart[], counts: (line: LineInCart) => boolean) {
  const ids = reactive(new Set<string>())
  const has = (line: LineInCart) => ids.has(line.id) && counts(line)

  const shops = computed(() =>
    all()
      .map((shop) => ({ ...shop, products: shop.products.filter(has) }))
      .filter(({ products }) => products.length),
  )
  const lines = computed(() => shops.value.flatMap(({ products }) => products))

  const linesOf = (shops: ShopInCart[]) => shops.flatMap(({ products }) => products.filter(counts))
  const hasAll = (shops: ShopInCart[]) => {
    const meant = linesOf(shops)
    return meant.length > 0 && meant.every(has)
  }
  function set(marked: LineInCart[], on: boolean) {
    for (const { id } of marked) {
      if (on) ids.add(id)
      else ids.delete(id)
    }
  }

  return reactive({
    has,
    hasAll,
    set,
    toggleAll: (shops: ShopInCart[]) => set(linesOf(shops), !hasAll(shops)),
    clear: () => ids.clear(),
    lines,
    /** The shops of the selected lines, each with only those lines. */
    shops,
    sum: computed(() =>
      roundTo(
        lines.value.reduce(
          (sum, { price, count }) => decimalMath.add(sum, decimalMath.multiply(price, count)),
          '0',
        ),
      ),
    ),
  })
}
