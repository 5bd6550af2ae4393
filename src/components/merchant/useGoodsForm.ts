import { reactive, watch } from 'vue'
import { usePage } from '@/kit'
import type { GoodsForEdit } from '@/common/api/merchantGoods'
import { basicsOf, newForm } from '@/common/goods/goodsForm'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'

const skusOf = (goods: GoodsForEdit) => goods.repositoryList || []
/** The goods without their stock, which also changes through orders. */
const withoutStock = (goods: GoodsForEdit) =>
  JSON.stringify({ ...goods, repositoryList: skusOf(goods).map((sku) => ({ ...sku, count: 0 })) })

/**
 * The form for new goods, or for the goods with the page's `id`. All steps share it. It is stored on the phone until
 * the mall has accepted the goods, so that nothing has to be typed twice.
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
    /** Fills the form with the goods to be edited, unless the merchant has begun to edit them. */
    startEditing(goods: GoodsForEdit) {
      const before = form.former && (JSON.parse(form.former) as GoodsForEdit)
      const former = JSON.stringify(goods)
      if (before && withoutStock(before) === withoutStock(goods)) {
        // Cancelled orders have returned units to the stock. Counts that the merchant has not changed follow it.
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
    /**
     * Resets the form once the mall has accepted the goods. New goods keep the fields that a shop's goods usually
     * share.
     */
    reset() {
      const { productTypeId, deliveryType, supportNoReasonRefund } = form
      Object.assign(form, newForm(), id ? {} : { productTypeId, deliveryType, supportNoReasonRefund })
      if (id) setStored('publishGoodsForm', { ...stored(), [key]: undefined })
    },
  }
}
