import { computed, reactive } from 'vue'
import type { CartLine, CartShop } from '@/common/api/cart'
import { decimalMath, roundTo } from '@/common/decimal'

/** Which lines of the cart are marked, to be bought or removed. */
export function useMarks(all: () => CartShop[]) {
  const ids = reactive(new Set<string>())
  const has = ({ id }: CartLine) => ids.has(id)

  const shops = computed(() =>
    all()
      .map((shop) => ({ ...shop, products: shop.products.filter(has) }))
      .filter(({ products }) => products.length),
  )
  const lines = computed(() => shops.value.flatMap(({ products }) => products))

  return reactive({
    has,
    hasAll: (shop: CartShop) => shop.products.every(has),
    set(marked: CartLine[], on: boolean) {
      for (const { id } of marked) {
        if (on) ids.add(id)
        else ids.delete(id)
      }
    },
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
