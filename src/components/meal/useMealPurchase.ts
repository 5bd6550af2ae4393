import { onMounted, watch } from 'vue'
import { addressOf, modal, onShow, usePageState, wait, usePage } from '@/kit'
import { checkTimeout, withTimeout } from '@/common/additionalRequests'
import { useApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { mealOrdersApi, type MealOrder, type MealOrderType, type NewMealOrder } from '@/common/api/mealOrders'
import { formatDate } from '@/common/dates'
import { decimalMath, roundTo } from '@/common/decimal'
import { mealKinds, mealListPage, mealTypes, payNumEnums } from '@/common/meals/kinds'
import { isPayable, paymentDeadline } from '@/common/meals/orderTexts'
import { withRefusal } from '@/common/reply'
import { findRecord } from '@/common/sending/searchRecords'
import { serverNow } from '@/common/serverClock'
import { useApp } from '@/common/services'
import { isPaidHere } from '@/common/storedPayments'
import { withOrderNumber } from '../payment/useOrderOnce'
import { useOrderPayment } from '../payment/useOrderPayment'
import { useSubmit } from '../useSubmit'
import { mealPay } from './mealPay'
import { usePayPageRecords } from './usePayPageRecords'

/** Response codes for failed payments, for example because the order has expired. */
const failureCodes: unknown[] = [40312, 40313, 40314, 40315]
/** The state of an order as the result of a request. */
function resultState(order: MealOrder) {
  const isExpired = serverNow() > (paymentDeadline(order) ?? Infinity)
  if (order.payState === 'PAY_CANCEL') return 'closed'
  return isPayable(order) ? (isExpired ? 'closed' : 'unpaid') : undefined
}
/** In ms. A payment that takes longer may belong to an earlier visit of the restaurant. */
const sameVisit = 900_000

/**
 * Pays for something at the page's restaurant: a bill, a deposit or coupons. Repeated taps and payments of the same
 * amount use the same order. Another amount cancels the previous order.
 *
 *     const purchase = useMealPurchase('1')
 *     <button @click="purchase.buy(amount)">确认买单</button>
 *     <pay-sheet :payment="purchase.payment" />
 */
export function useMealPurchase(type: MealOrderType) {
  const { $common } = useApp()
  const page = usePage()
  const api = useApi(mealOrdersApi)
  const records = usePayPageRecords(type)
  const { shopId, shop, product } = records

  const amount = usePageState<Yuan>('due', 0)
  /**
   * `failed`: the page about the failed payment is open. `again`: the buyer has returned from it, and the pay sheet has
   * opened again. Closing it opens the list with the order.
   */
  const step = usePageState<'first' | 'failed' | 'again'>('step', 'first')
  let meal = mealPay({ type, shopId, amount: amount.value })

  const order = useOrderPayment({
    storedAs: `${mealKinds[type].state} ${shopId}`,
    request: {
      kind: `meal ${mealKinds[type].state}`,
      async send(input: NewMealOrder, key) {
        return withOrderNumber(await withRefusal(api.mealCreateBuyOrder(input, key)), (number) => number)
      },
      identity: ({ orderAmount }) => [shopId, orderAmount],
      trace: ({ orderAmount, shopName = '' }) => ({ shopId, shopName, orderAmount }),
      subject: (trace) => trace.shopId,
      find: (sent) =>
        findRecord(sent, {
          load: (pageNo) =>
            api.listMealOrders({ pageNo, pageSize: 10, buyOrderState: mealKinds[type].state }),
          timeOf: (row) => row.createdTime,
          ordernumOf: (row) => row.buyOrderNo,
          matches: (row) =>
            row.shopId === sent.trace.shopId &&
            decimalMath.compare(row.orderAmount ?? row.amount, sent.trace.orderAmount) === 0,
          toResult: (row) => ({ data: { order_num: row.buyOrderNo }, state: resultState(row) }),
        }),
      nameOf: ({ shopName, orderAmount }) => `${shopName}¥${orderAmount}的订单`,
      recordsPage: mealListPage(type),
    },
    draft(ordered) {
      amount.value = ordered?.orderAmount ?? amount.value
      meal = mealPay({ type, shopId, amount: amount.value })
      return { price: amount.value, inputFor }
    },
    priceOf: ({ orderAmount }) => orderAmount,
    provider: () => meal.provider,
    async onResult({ ordernum: buyOrderNo, price, placedAt = serverNow() }): Promise<void> {
      // The result of an earlier meal must not be taken for that of the current bill.
      if (serverNow() - placedAt > sameVisit) {
        const content = `您在${formatDate(placedAt, 'MM月dd日 hh:mm')}提交的¥${roundTo(price)}订单已支付成功，不用再付。`
        const actions = { otherText: '查看订单', confirmText: '支付新订单' }
        const answer = await modal(page, { title: '上一笔已支付', content, ...actions })
        if (answer === 'confirmed') order.forget()
        if (answer !== 'other') return
      }
      const address = addressOf('/pages_meal_coupon/payresult/success', { buyOrderNo, type })
      $common.routerJump(address, 'reLaunch')
    },
    onFailed: showFailure,
    async onRefused(state, { code }): Promise<void> {
      if (state === 'paid') return
      // The server refuses both the payment and the order's record, so it may have removed the order. The next tap
      // places another.
      if (state === 'unknown' && !order.isPending) {
        await order.abandon()
        return payment.close()
      }
      if (!failureCodes.includes(code)) return
      // An expired order cannot be paid any more, but an earlier payment may still arrive.
      if (order.isPending) await order.abandon()
      if (!order.isPending) showFailure()
    },
    onClosed: (): void => order.payment.close(),
    cancel: (typeOrderNo) => withRefusal(api.cancelMealOrder({ typeOrderNo })),
  })
  const { payment } = order

  function inputFor(channel: number): NewMealOrder {
    const [isByPoints, isByCoupons, isFromBalance] = [channel === 5, channel === 8, channel === 6]
    const isWithoutMoney = isByPoints || isByCoupons
    const { bonusPoints, consumeCouponNum, couponMealInflatedValue } = meal.unitsFor(channel)
    return {
      shopId,
      shopName: product.data?.shopName || shop.data?.name,
      buyOrderState: mealKinds[type].state,
      productId: product.data?.id,
      productName: product.data?.name,
      price: type === mealTypes.bill && (isWithoutMoney || isFromBalance) ? undefined : product.data?.price,
      orderAmount: amount.value,
      amount: isWithoutMoney ? 0 : amount.value,
      ...(type === mealTypes.bill && {
        payChannel: payNumEnums[channel],
        bonusPoints,
        consumeCouponNum,
        couponMealInflatedValue,
      }),
    }
  }

  function showFailure() {
    step.value = 'failed'
    payment.close()
    $common.routerJump('/pages_meal_coupon/payresult/error')
  }

  const buy = useSubmit(async (due: Yuan) => {
    await payment.ended()
    // The buyer has left the question about an earlier meal without an answer.
    if (order.isPaid) return void order.showResult()
    const limit = wait(checkTimeout)
    // Orders contain the id of the restaurant's coupons, if it sells any. These may have failed to load.
    if (product.failed && product.failed.reason !== 'missing') await withTimeout(product.refresh(), limit)
    const isOther = () => order.input && decimalMath.compare(order.input.orderAmount, due) !== 0
    // The buyer has seen that the last bill is paid. Another amount is another bill.
    if (isOther() && isPaidHere(order.ordernum)) order.forget()
    // An order from an earlier visit may have been paid or cancelled since.
    await order.refresh(limit)
    if (payment.show || order.isPaid) return
    if (isOther() && !(await order.abandon({ limit }))) return
    amount.value = due
    await order.open()
  })

  onMounted(() => {
    if (step.value === 'first') void order.resume()
  })
  onShow(() => {
    if (step.value === 'first' || order.isPaid || payment.show) return
    step.value = 'again'
    void order.open()
  })
  watch(
    () => payment.show,
    (shows) => {
      if (shows || order.isPaid || step.value !== 'again') return
      step.value = 'first'
      $common.routerJump(mealListPage(type))
    },
  )

  return {
    records,
    payment,
    buy,
    get busy() {
      return buy.busy
    },
  }
}
