import { computed, reactive } from 'vue'
import { hideLoading, onShow, showLoading, toast } from '@/kit'
import { vouchersOnly } from '@/common/orders/paidWith'
import type { OrderSkuData } from '@/common/orders/skuData'
import { useApp } from '@/common/services'
import { payBills, unifiedPay } from '../payment/payWays'
import { usePayment, type PaySheetResult } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { piecesOf } from './amounts'
import { withCurrentOffers, mallOffers } from './withCurrentOffers'
import { confirmChangedOffer } from './confirmChangedOffer'
import { orderEnd } from './orderEnd'
import { usePlacing } from './usePlacing'
import { useWantedOrder, type Wish } from './useWantedOrder'

export type OrderForm = ReturnType<typeof useOrderForm>

interface Options {
  /** The pay sheet has ended. */
  onResult: (result: PaySheetResult) => void
  /** Nothing is left to pay: it cost nothing, or has been paid elsewhere. */
  onOrdered: (isPaid: boolean) => unknown
  /** The rooms of the port have pay channels of their own. */
  paymentScenario?: 1 | 2
}

/** An order that is being confirmed: what is wanted (`useWantedOrder`), and the way from there to its payment. */
export function useOrderForm(
  { ordered, ...chosen }: OrderSkuData,
  query: Record<string, string>,
  { onResult, onOrdered, paymentScenario }: Options,
) {
  const services = useApp()
  const wanted = useWantedOrder(chosen, query)
  const { data, terms, delivery, price, isKnown } = wanted
  const { order, place: ask } = usePlacing(wanted, ordered)

  /** What is left to pay: of an order that has been placed, what it was placed for. */
  const due = computed(() => order.wish?.due ?? price.amounts.due)

  const place = (wish: Wish) => ask(wish).finally(() => void (order.wish || lookAgain()))

  /** The order was refused: what it would have taken may be gone, or cost more by now. */
  function lookAgain() {
    void price.renew()
    const unit = terms.isVoucherGoods ? '提货券' : '¥'
    const renew = async () => {
      data.value = await withCurrentOffers(data.value, mallOffers(services, terms))
    }
    const total = () => unit + price.amounts.total
    return confirmChangedOffer({ total, renew, fault: wanted.fault, delivery, payment, buy: submit })
  }

  const payment = usePayment(onResult)
  /** What the sheet shows is what is paid, whatever changes on the page meanwhile. */
  const openPayment = (bill: { ordernum: string } | { place: (channel: number) => Promise<string> }) =>
    payment.open({
      price: due.value,
      orderType: terms.isFirmGood ? 'firmOrder' : 'memberOrder',
      way: (terms.anchorId && !terms.roomNo ? payBills : unifiedPay)({
        isPurchase: terms.isPurchase,
        isNew: !order.wish,
        shopId: data.value.skuData[0]?.shop_id,
        paymentScenario,
      }),
      onRefused: follow,
      ...bill,
    })

  /** Goes on with what has been asked for already. */
  async function resume(wish: Wish) {
    const { ordernum } = order
    if (!Number(wish.due)) {
      if (!ordernum) await place(wish)
      return finish('下单成功')
    }
    void openPayment(ordernum ? { ordernum } : { place: () => place(wish) })
    return follow()
  }

  /** Meanwhile the order may have been paid elsewhere, or given up: then the page is free for another. */
  async function follow() {
    const end =
      order.ordernum && (await orderEnd(services, order.ordernum, terms.isPurchase ? 'purchase' : 'member'))
    if (!end || payment.busy) return undefined
    payment.close()
    if (end === 'paid') return finish('订单已支付', true)
    order.forget()
    return toast('订单已取消，可重新下单')
  }

  function finish(text: string, isPaid = false) {
    void toast(text)
    // Until the page has changed, a tap orders nothing more.
    return onOrdered(isPaid)
  }

  const submit = useSubmit(async () => {
    if (order.wish) return resume(order.wish)
    const shown = delivery.address
    showLoading('请稍等...')
    if (!(await isKnown().finally(hideLoading))) return toast('订单信息加载失败，请重试')
    const misplaced = wanted.placeFault()
    if (misplaced) return delivery.complain(misplaced)
    const wrong = wanted.fault()
    if (wrong) return toast(wrong)
    if (shown && shown.id !== delivery.address?.id) return toast('收货地址有变化，请确认')
    const wishFor = wanted.compose()
    if (Number(due.value)) return void openPayment({ place: (channel) => place(wishFor(channel)) })
    await place(wishFor(vouchersOnly))
    return finish('下单成功')
  })

  const load = useSubmit(async () => {
    const { ordernum } = order
    if (!ordernum) return isKnown()
    // The app was loaded anew while this order was being paid.
    if (!Number(due.value)) return finish('下单成功')
    void openPayment({ ordernum })
    if (payment.inDoubt) await payment.ask()
    return payment.show && follow()
  })

  /** Whoever comes back may have been in his address book, or among his orders. */
  onShow(() => {
    if (payment.show || load.busy) return
    void (order.wish ? follow() : price.renew())
  })

  // Who comes back, such as from signing in, finds what had failed asked for again.
  onShow(() => void (order.wish || isKnown()))

  return reactive({
    ...wanted,
    due,
    pieces: computed(() => piecesOf(data.value.skuData)),
    order,
    payment,
    submit,
    load,
  })
}
