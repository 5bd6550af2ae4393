import { computed, reactive } from 'vue'
import { hideLoading, onShow, showLoading, toast } from '@/kit'
import { vouchersOnly } from '@/common/orders/paidWith'
import type { OrderSkuData } from '@/common/orders/skuData'
import { useApp } from '@/common/services'
import { payBills, unifiedPay } from '../payment/payWays'
import type { OrderAttempt } from '../payment/useOrderOnce'
import { useOrderPayment } from '../payment/useOrderPayment'
import type { PaySheetResult } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { piecesOf } from './amounts'
import { confirmChangedOffer } from './confirmChangedOffer'
import { useOrderDraft, type OrderInput } from './useOrderDraft'
import { storeWithGoods, useOrderSending } from './useOrderSending'
import { mallOffers, withCurrentOffers } from './withCurrentOffers'

export type OrderForm = ReturnType<typeof useOrderForm>

interface Options {
  /** The pay sheet has ended. */
  onResult: (result: PaySheetResult) => void
  /** Nothing is left to pay: vouchers or a coupon have paid for everything, or the order was paid elsewhere. */
  onOrdered: (isPaid: boolean) => unknown
  /** The rooms of the port have pay channels of their own. */
  paymentScenario?: 1 | 2
}

/** The form that confirms an order: its draft (`useOrderDraft`), and the way from there to its payment. */
export function useOrderForm(
  { ordered, ...chosen }: OrderSkuData,
  query: Record<string, string>,
  { onResult, onOrdered, paymentScenario }: Options,
) {
  const services = useApp()
  const draft = useOrderDraft(chosen, query)
  const { data, terms, delivery, price, isKnown } = draft

  const order = useOrderPayment<OrderInput>({
    send: useOrderSending(draft),
    earlier: draft.isOpenedAnew ? (ordered as OrderAttempt<OrderInput> | undefined) : undefined,
    draft: () => ({ price: price.amounts.due, inputFor: draft.compose() }),
    priceOf: ({ due }) => due,
    way: (ordered) =>
      (terms.anchorId && !terms.roomNo ? payBills : unifiedPay)({
        isPurchase: terms.isPurchase,
        isNew: !ordered,
        shopId: data.value.skuData[0]?.shop_id,
        paymentScenario,
      }),
    orderType: terms.isFirmGood ? 'firmOrder' : 'memberOrder',
    onResult,
    onPaidElsewhere: () => finish('订单已支付', true),
    onNotPlaced: lookAgain,
  })
  storeWithGoods(order.attempt, draft)
  const { payment } = order

  /** What is left to pay. */
  const due = computed(() => order.input?.due ?? price.amounts.due)

  /** After a refusal: what the order would have taken may be gone, or cost more by now. */
  function lookAgain(): unknown {
    void price.renew()
    const unit = terms.isVoucherGoods ? '提货券' : '¥'
    const renew = async () => {
      data.value = await withCurrentOffers(data.value, mallOffers(services, terms))
    }
    const total = () => unit + price.amounts.total
    return confirmChangedOffer({ total, renew, fault: draft.fault, delivery, payment, buy: submit })
  }

  function finish(text: string, isPaid = false) {
    void toast(text)
    // Until the page has changed, a tap orders nothing more.
    return onOrdered(isPaid)
  }

  const submit = useSubmit(async () => {
    if (order.input) return pay()
    const shown = delivery.address
    showLoading('请稍等...')
    if (!(await isKnown().finally(hideLoading))) return toast('订单信息加载失败，请重试')
    const misplaced = draft.placeFault()
    if (misplaced) return delivery.complain(misplaced)
    const wrong = draft.fault()
    if (wrong) return toast(wrong)
    if (shown && shown.id !== delivery.address?.id) return toast('收货地址有变化，请确认')
    return pay()
  })

  async function pay() {
    if (Number(due.value)) return void order.open()
    await order.place(order.input ?? draft.compose()(vouchersOnly))
    return finish('下单成功')
  }

  const load = useSubmit(async () => order.input || isKnown())

  onShow(() => {
    if (order.input) return
    // Another order may have used up vouchers or coupons meanwhile.
    if (!payment.show && !load.busy) void price.renew()
    // After signing in, what had failed is requested again.
    void isKnown()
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
