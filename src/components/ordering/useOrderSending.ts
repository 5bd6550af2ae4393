import { watch, type Ref } from 'vue'
import { hideLoading, onUnload, showLoading, wait } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { orderingApi } from '@/common/api/ordering'
import { removeOrderedLines } from '@/common/cart/orderedLines'
import {
  findMemberOrder,
  findPurchase,
  memberOrderKind,
  nameOfOrder,
  subjectOfOrder,
  type OrderTrace,
} from '@/common/orders/findOrder'
import { orderTabAddress } from '@/common/orders/orderTabs'
import { vouchersOnly } from '@/common/orders/paidWith'
import { useApp, type Services } from '@/common/services'
import { dropStored, getStored, setStored } from '@/common/stored'
import { channelOf } from '../payment/channels'
import type { AcceptedOrder, OrderRequest } from '../payment/useOrderOnce'
import { linesToRemove, sendOrder, type OrderBody } from './orderRequest'
import { addressText } from './useOfferCheck'
import type { OrderDraft, OrderInput } from './useOrderDraft'

const purchases = '/pages_shop/myShop/franchiseStoreTools/purchaseGoods/purchaseOrder'

const isPaidAtOnce = (request: OrderBody) =>
  'createMemberOrder' in request &&
  (request.createMemberOrder.paymentChannel === vouchersOnly ||
    channelOf(request.createMemberOrder.paymentChannel).method === 'funds')

/** Removes the goods of a placed order from the cart, once. */
export function removeFromCart(services: Services, { data, terms, isInCart }: OrderDraft) {
  if (!isInCart.value) return
  isInCart.value = false
  dropStored('removeIdData')
  void removeOrderedLines(services, terms.isPurchase ? 'purchase' : 'shopping', linesToRemove(data.value))
}

/**
 * The request that places an order and removes its goods from the cart. `isCurrent`: whether the order still costs what
 * the buyer has read.
 */
export function useOrderSending(
  draft: OrderDraft,
  isCurrent: () => Promise<boolean>,
): OrderRequest<OrderInput, OrderTrace> {
  const { data, terms } = draft
  const services = useApp()
  const api = bindApi(orderingApi, services)
  onUnload(() => dropStored('removeIdData'))

  async function send({ request }: OrderInput, idempotencyKey: string) {
    if (terms.isFromCart) setStored('removeIdData', linesToRemove(data.value))
    showLoading('请稍等...')
    // Vouchers and funds are charged when the order is placed, whatever it costs by then.
    if (isPaidAtOnce(request) && !(await isCurrent())) {
      hideLoading()
      return { success: false as const, code: '', message: '订单有变化，请确认' }
    }
    const reply = await sendOrder(api, request, idempotencyKey).finally(hideLoading)
    if (!reply?.success) return reply
    removeFromCart(services, draft)
    if ('createFlashSaleOrder' in request) {
      // The server needs a moment before a flash-sale order can be paid.
      showLoading('订单生成中...')
      await wait(800)
      hideLoading()
    }
    return reply
  }

  return {
    kind: terms.isFirmGood ? 'purchase' : memberOrderKind,
    send,
    // An unpaid order can be paid through any channel. An address keeps its id when it is edited.
    identity: ({ request }) => [
      JSON.stringify(request).replace(/"paymentChannel":\d+/, ''),
      addressText(draft.delivery.address),
    ],
    trace: ({ trace }) => trace,
    find: (sent) => (terms.isFirmGood ? findPurchase : findMemberOrder)(services, sent),
    subject: subjectOfOrder,
    nameOf: nameOfOrder,
    recordsPage: terms.isFirmGood ? purchases : orderTabAddress('全部'),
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
