import { computed, reactive } from 'vue'
import { hideLoading, onShow, showLoading, toast } from '@/kit'
import { vouchersOnly } from '@/common/orders/paidWith'
import type { OrderSkuData } from '@/common/orders/skuData'
import { useApp } from '@/common/services'
import { payBills, unifiedPay } from '../payment/paymentProviders'
import type { AcceptedOrder } from '../payment/useOrderOnce'
import { useOrderPayment } from '../payment/useOrderPayment'
import type { PaySheetResult } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { piecesOf } from './amounts'
import { confirmChangedOffer } from './confirmChangedOffer'
import { useOrderDraft, type OrderInput } from './useOrderDraft'
import { storeWithGoods, useOrderSending } from './useOrderSending'
import { mallOfferOf, withCurrentOffers } from './withCurrentOffers'

export type OrderForm = ReturnType<typeof useOrderForm>

interface Options {
  /** The buyer has paid, or has chosen to pay later. */
  onResult: (result: PaySheetResult) => void
  /** Nothing is left to pay: vouchers or a coupon cover the whole price, or the order was paid elsewhere. */
  onOrdered: (isPaid: boolean) => unknown
  /** Live rooms have their own payment channels (2). */
  paymentScenario?: 1 | 2
}

/** The form that confirms an order: its draft (`useOrderDraft`), submission and payment. */
export function useOrderForm(
  { ordered, ...chosen }: OrderSkuData,
  query: Record<string, string>,
  { onResult, onOrdered, paymentScenario }: Options,
) {
  const services = useApp()
  const draft = useOrderDraft(chosen, query)
  const { data, terms, delivery, price, ensureLoaded } = draft

  const order = useOrderPayment({
    request: useOrderSending(draft),
    earlier: draft.isNewVisit ? (ordered as AcceptedOrder<OrderInput> | undefined) : undefined,
    draft: () => ({ price: price.amounts.due, inputFor: draft.compose() }),
    priceOf: ({ due }) => due,
    provider: (ordered) =>
      (terms.anchorId && !terms.roomNo ? payBills : unifiedPay)({
        isPurchase: terms.isPurchase,
        isNew: !ordered,
        shopId: data.value.skuData[0]?.shop_id,
        paymentScenario,
        isInRoom: terms.roomNo !== undefined,
      }),
    orderType: terms.isFirmGood ? 'firmOrder' : 'memberOrder',
    onResult,
    onPaidElsewhere: () => finish('订单已支付', true),
    onNotPlaced: confirmChanges,
  })
  storeWithGoods(order.accepted, draft)
  const { payment } = order

  /** The amount left to pay. */
  const due = computed(() => order.input?.due ?? price.amounts.due)

  /**
   * After a refusal, the goods, vouchers or coupons may be gone or the price may have changed: reloads them and asks
   * the buyer to confirm.
   */
  function confirmChanges(): unknown {
    void price.reload()
    const unit = terms.isVoucherGoods ? '提货券' : '¥'
    const reload = async () => {
      data.value = await withCurrentOffers(data.value, mallOfferOf(services, terms))
    }
    const total = () => unit + price.amounts.total
    return confirmChangedOffer({ total, reload, fault: draft.fault, delivery, payment, buy: submit })
  }

  function finish(text: string, isPaid = false) {
    void toast(text)
    // `submit` stays busy until the next page has opened, so that another tap orders nothing.
    return onOrdered(isPaid)
  }

  const submit = useSubmit(async () => {
    if (order.input) return pay()
    const shown = delivery.address
    showLoading('请稍等...')
    if (!(await ensureLoaded().finally(hideLoading))) return toast('订单信息加载失败，请重试')
    const deliveryProblem = draft.deliveryFault()
    if (deliveryProblem) return delivery.showProblem(deliveryProblem)
    const problem = draft.fault()
    if (problem) return toast(problem)
    if (shown && shown.id !== delivery.address?.id) return toast('收货地址有变化，请确认')
    return pay()
  })

  async function pay() {
    if (Number(due.value)) return void order.open()
    await order.place(order.input ?? draft.compose()(vouchersOnly))
    return finish('下单成功')
  }

  const load = useSubmit(async () => order.input || ensureLoaded())

  onShow(() => {
    if (order.input) return
    // Another order may have used up vouchers or coupons in the meantime.
    if (!payment.show && !load.busy) void price.reload()
    // Repeats failed requests, for instance after a sign-in.
    void ensureLoaded()
  })

  return reactive({
    ...draft,
    due,
    pieces: computed(() => piecesOf(data.value.skuData)),
    order,
    payment,
    submit,
    load,
  })
}
