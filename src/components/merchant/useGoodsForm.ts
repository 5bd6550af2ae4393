import { reactive, watch } from 'vue'
import { usePage } from '@/kit'
import type { GoodsForEdit } from '@/common/api/merchantGoods'
import { basicsOf, newForm } from '@/common/goods/goodsForm'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'

const skusOf = (goods: GoodsForEdit) => goods.repositoryList || []
/** What its merchant alone changes of goods. */
const withoutStock = (goods: GoodsForEdit) =>
  JSON.stringify({ ...goods, repositoryList: skusOf(goods).map((sku) => ({ ...sku, count: 0 })) })

/**
 * The goods that a merchant publishes, or those of the page's `id` that he changes. All steps write the same form. It
 * stays on the phone until the mall has taken it, so that nobody types anything twice.
 */
export function useGoodsForm() {
  const { $store } = useApp()
  const { id = '' } = usePage().query
  const userId = currentUser()?.userId ?? ''
  const key = `${userId}:${id}`
  const forms = $store.state.publishGoodsForm
  const stored = () => getStored('publishGoodsForm') || {}
  const form = (forms[key] ??= reactive({ ...newForm(), ...stored()[key] }))
  watch(form, () => setStored('publishGoodsForm', { ...stored(), [key]: form }), { flush: 'sync' })

  return {
    id,
    form,
    /** Takes over the goods to be changed, unless their change has begun already. */
    begin(goods: GoodsForEdit) {
      const before = form.former && (JSON.parse(form.former) as GoodsForEdit)
      const former = JSON.stringify(goods)
      if (before && withoutStock(before) === withoutStock(goods)) {
        // Orders that were cancelled have given back to the stock.
        skusOf(goods).forEach(({ productName, count }, index) => {
          const typed = form.skus[productName]
          if (typed?.count === String(skusOf(before)[index]?.count)) typed.count = String(count)
        })
        form.former = former
        return
      }
      const skus = skusOf(goods).map(
        ({ productName, cost_price, price, personal_price, count }) =>
          [productName, { cost_price, price, personal_price, count: String(count) }] as const,
      )
      Object.assign(form, newForm(), {
        ...basicsOf(goods),
        goodsSpecFormat: goods.goodsSpecFormat || [],
        skus: Object.fromEntries(skus),
        former,
      })
    },
    /** The mall has taken the goods. The next ones begin with what a shop's goods have in common. */
    finish() {
      const { productTypeId, deliveryType, supportNoReasonRefund } = form
      Object.assign(form, newForm(), id ? {} : { productTypeId, deliveryType, supportNoReasonRefund })
      if (id) setStored('publishGoodsForm', { ...stored(), [key]: undefined })
    },
  }
}
