import { computed, reactive } from 'vue'
import type { CartLine, CartShop } from '@/common/api/cart'
import { decimalMath, roundTo } from '@/common/decimal'

/** Which lines of the cart are marked, to be bought or removed. A shop, or all, means those lines that `counts`. */
export function useMarks(all: () => CartShop[], counts: (line: CartLine) => boolean) {
  const ids = reactive(new Set<string>())
  const has = ({ id }: CartLine) => ids.has(id)

  const shops = computed(() =>
    all()
      .map((shop) => ({ ...shop, products: shop.products.filter(has) }))
      .filter(({ products }) => products.length),
  )
  const lines = computed(() => shops.value.flatMap(({ products }) => products))

  const linesOf = (shops: CartShop[]) => shops.flatMap(({ products }) => products.filter(counts))
  const hasAll = (shops: CartShop[]) => {
    const meant = linesOf(shops)
    return meant.length > 0 && meant.every(has)
  }
  function set(marked: CartLine[], on: boolean) {
    for (const { id } of marked) {
      if (on) ids.add(id)
      else ids.delete(id)
    }
  }

  return reactive({
    has,
    hasAll,
    set,
    toggleAll: (shops: CartShop[]) => set(linesOf(shops), !hasAll(shops)),
    clear: () => ids.clear(),
    lines,
    /** The shops of these lines, each with its marked ones alone. */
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
