import { watch, type Ref } from 'vue'
import { hideLoading, onUnload, showLoading } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { orderingApi } from '@/common/api/ordering'
import { removeOrderedLines } from '@/common/cart/orderedLines'
import { findMemberOrder, findPurchase, nameOfOrder, type OrderTrace } from '@/common/orders/findOrder'
import { useApp } from '@/common/services'
import { dropStored, getStored, setStored } from '@/common/stored'
import type { AcceptedOrder, OrderRequest } from '../payment/useOrderOnce'
import { linesToRemove, sendOrder } from './orderRequest'
import type { OrderDraft, OrderInput } from './useOrderDraft'

/** The request that places an order and removes its goods from the cart. */
export function useOrderSending({ data, terms }: OrderDraft): OrderRequest<OrderInput, OrderTrace> {
  const services = useApp()
  const api = bindApi(orderingApi, services)
  onUnload(() => dropStored('removeIdData'))

  async function send({ request }: OrderInput, idempotencyKey: string) {
    const lines = terms.isFromCart ? linesToRemove(data.value) : []
    if (terms.isFromCart) setStored('removeIdData', lines)
    showLoading('请稍等...')
    const reply = await sendOrder(api, request, idempotencyKey).finally(hideLoading)
    if (!reply?.success) return reply
    dropStored('removeIdData')
    void removeOrderedLines(services, terms.isPurchase ? 'purchase' : 'shopping', lines)
    if ('createFlashSaleOrder' in request) {
      // The server needs a moment before a flash-sale order can be paid.
      showLoading('订单生成中...')
      await new Promise((done) => setTimeout(done, 800))
      hideLoading()
    }
    return reply
  }

  return {
    kind: terms.isFirmGood ? 'purchase' : 'order',
    send,
    // An unpaid order can be paid through any channel.
    identity: ({ request }) => JSON.stringify(request).replace(/"paymentChannel":\d+/, ''),
    trace: ({ trace }) => trace,
    find: (sent) => (terms.isFirmGood ? findPurchase : findMemberOrder)(services, sent),
    nameOf: nameOfOrder,
  }
}

/**
 * Stores the order together with the selected goods. A browser can lose its history when the page closes and then open
 * the page again: the same goods must not be ordered twice.
 */
export const storeWithGoods = (accepted: Ref<AcceptedOrder<OrderInput> | undefined>, { data }: OrderDraft) =>
  watch(
    accepted,
    (ordered) => {
      const { skuData } = getStored('skuData') || {}
      // Other goods may have been selected in the meantime.
      if (JSON.stringify(skuData) === JSON.stringify(data.value.skuData))
        setStored('skuData', { ...data.value, ordered })
    },
    { flush: 'sync' },
  )
