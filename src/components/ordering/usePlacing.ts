import { watch } from 'vue'
import { hideLoading, onUnload, showLoading } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { orderingApi } from '@/common/api/ordering'
import { removeOrderedLines } from '@/common/cart/orderedLines'
import type { OrderSkuData } from '@/common/orders/skuData'
import { useApp } from '@/common/services'
import { dropStored, getStored, setStored } from '@/common/stored'
import { useOrderOnce, type OrderAttempt } from '../payment/useOrderOnce'
import { linesToRemove, sendOrder } from './orderRequest'
import type { WantedOrder, Wish } from './useWantedOrder'

/** Places what somebody wants to order, once, and takes it out of his cart. `ordered` has been asked for before. */
export function usePlacing({ data, isOpenedAnew, terms }: WantedOrder, ordered: OrderSkuData['ordered']) {
  const services = useApp()
  const api = bindApi(orderingApi, services)

  async function send({ request }: Wish, idempotencyKey: string) {
    const reply = await sendOrder(api, request, idempotencyKey)
    if (reply?.success && 'createFlashSaleOrder' in request) {
      // Such an order can be paid only after a moment.
      showLoading('订单生成中...')
      await new Promise((done) => setTimeout(done, 800))
      hideLoading()
    }
    return reply
  }
  const order = useOrderOnce(send, {
    earlier: isOpenedAnew ? (ordered as OrderAttempt<Wish> | undefined) : undefined,
  })
  // A browser can lose its history as the page closes, and open this one anew: the goods are not for sale twice.
  watch(
    order.attempt,
    (attempt) => {
      const { skuData } = getStored('skuData') || {}
      // Other goods may have been chosen meanwhile.
      if (JSON.stringify(skuData) === JSON.stringify(data.value.skuData))
        setStored('skuData', { ...data.value, ordered: attempt })
    },
    { flush: 'sync' },
  )

  async function place(wish: Wish) {
    const lines = terms.isFromCart ? linesToRemove(data.value) : []
    if (terms.isFromCart) setStored('removeIdData', lines)
    showLoading('请稍等...')
    const ordernum = await order.place(wish).finally(hideLoading)
    dropStored('removeIdData')
    void removeOrderedLines(services, terms.isPurchase ? 'purchase' : 'shopping', lines)
    return ordernum
  }
  onUnload(() => dropStored('removeIdData'))

  return { order, place }
}
