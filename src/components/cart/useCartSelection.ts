import { computed, reactive } from 'vue'
import { toast } from '@/kit'
import { decimalMath, roundTo } from '@/common/decimal'
import type { LineInCart, ShopInCart } from './useCart'

export type CartSelection = ReturnType<typeof useCartSelection>

/** The selected lines of a cart, to be bought or removed. Only lines that pass `canSelect` can be selected. */
export function useCartSelection(all: () => ShopInCart[], canSelect: (line: LineInCart) => boolean) {
  const ids = reactive(new Set<string>())
  const has = (line: LineInCart) => ids.has(line.id) && canSelect(line)

  const shops = computed(() =>
    all()
      .map((shop) => ({ ...shop, products: shop.products.filter(has) }))
      .filter(({ products }) => products.length),
  )
  const lines = computed(() => shops.value.flatMap(({ products }) => products))

  const linesOf = (shops: ShopInCart[]) => shops.flatMap(({ products }) => products.filter(canSelect))
  const hasAll = (shops: ShopInCart[]) => {
    const selectable = linesOf(shops)
    return selectable.length > 0 && selectable.every(has)
  }
  function set(lines: LineInCart[], on: boolean) {
    for (const { id } of lines) {
      if (on) ids.add(id)
      else ids.delete(id)
    }
  }

  return reactive({
    has,
    hasAll,
    set,
    toggleAll(shops: ShopInCart[]) {
      const selectable = linesOf(shops)
      if (selectable.length) set(selectable, !hasAll(shops))
      else void toast('该商品暂不能购买')
    },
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
