import { onMounted, watch } from 'vue'
import { addressOf, onLoad, onShow, usePageState, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { mealOrdersApi, type MealOrderType, type NewMealOrder } from '@/common/api/mealOrders'
import { mealRestaurantsApi, type MealRates, type Restaurant } from '@/common/api/mealRestaurants'
import { decimalMath } from '@/common/decimal'
import { mealKinds, mealListPage, payNumEnums } from '@/common/meals/kinds'
import { readRecord } from '@/common/readRecord'
import { withRefusal, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { getStored } from '@/common/stored'
import { confirmUnpaid } from '../payment/confirmUnpaid'
import { useOrderOnce } from '../payment/useOrderOnce'
import { usePayment } from '../payment/usePayment'
import { useRecord, type PageRecord } from '../useRecord'
import { useSubmit } from '../useSubmit'
import { mealPay } from './mealPay'
import { useMealProduct } from './useMealProduct'

/** With these the server says that an order can be paid no more, or has been paid. */
const ends: unknown[] = [40312, 40313, 40314, 40315]

/**
 * Pays for something at the restaurant that the page was opened for: a bill, money to store, coupons. One amount is one
 * order, however often it is tapped, closed or paid again; another amount gives up the order before it. Whoever comes
 * back to an order that he has paid meanwhile is told so, before anything else is offered.
 *
 *   const purchase = useMealPurchase('1')
 *   <button @click="purchase.buy(amount)">确认买单</button>
 *   <pay-sheet :payment="purchase.payment" />
 */
export function useMealPurchase(type: MealOrderType) {
  const { $common } = useApp()
  const api = useApi({ ...mealOrdersApi, ...mealRestaurantsApi })
  const { shopId = shopIdOf(usePage().query.shopData) } = usePage().query

  const shop = useRecord(() => api.mealQueryShop({ id: shopId }))
  const rates = useRecord(() => api.mealRates())
  const { product, sellsNone } = useMealProduct(shopId)
  const needed = type === '1' ? [shop, product] : [shop, product, rates]
  /** A restaurant that sells no coupons takes other money all the same. */
  const isWithout = (record: PageRecord) => record === product && type !== '3' && sellsNone()
  onLoad((_, handed) => {
    const known = handed as { shop?: Restaurant; rates?: MealRates } | undefined
    shop.data = known?.shop
    rates.data = known?.rates
    for (const record of needed) if (!record.data) void record.load()
  })

  const order = useOrderOnce(
    async (wish: NewMealOrder, key) => {
      const reply = await withRefusal(api.mealCreateBuyOrder(wish, key))
      return reply.success ? { ...reply, data: { order_num: reply.data } } : reply
    },
    { about: `${mealKinds[type].state} ${shopId}` },
  )
  const amount = usePageState<Yuan>('due', 0)
  /** After a failure whoever comes back is asked to pay again, and who will not finds the order in its list. */
  const step = usePageState<'first' | 'failed' | 'again'>('step', 'first')
  /** The order of which the next page tells. The app may be loaded anew before that is there. */
  const paid = usePageState<string>('paid')

  function finish(buyOrderNo: string) {
    paid.value = buyOrderNo
    order.forget()
    $common.routerJump(addressOf('/pages_meal_coupon/payresult/success', { buyOrderNo, type }), 'reLaunch')
  }
  const payment = usePayment(({ ordernum }) => finish(ordernum))

  function fail() {
    step.value = 'failed'
    payment.close()
    $common.routerJump('/pages_meal_coupon/payresult/error')
  }

  /**
   * Whether the order still waits for its money. Who has not heard yet that he has paid it is told; what he has paid
   * elsewhere, such as in the list of his orders, he knows.
   */
  async function isOpen(buyOrderNo: string, isNews = payment.isAwaited(buyOrderNo)) {
    const { data } = await api.findMealOrder({ buyOrderNo })
    if (data?.payState === 'PAID' && isNews) finish(buyOrderNo)
    else if (data?.payState === 'PAID' || data?.payState === 'PAY_CANCEL') order.forget()
    else return true
    return false
  }
  const end = useSubmit(async (buyOrderNo: string) => {
    await isOpen(buyOrderNo, true)
    if (!paid.value) fail()
  })

  function openSheet() {
    const { way, taken } = mealPay({ type, shopId, amount: amount.value })
    const wishFor = (channel: number): NewMealOrder => {
      const withoutMoney = channel === 5 || channel === 8
      const own = withoutMoney || channel === 6
      const { bonusPoints, consumeCouponNum, couponMealInflatedValue } = taken(channel)
      return {
        shopId,
        shopName: product.data?.shopName ?? shop.data?.name,
        buyOrderState: mealKinds[type].state,
        productId: product.data?.id,
        productName: product.data?.name,
        price: type === '1' && own ? undefined : product.data?.price,
        orderAmount: amount.value,
        amount: withoutMoney ? 0 : amount.value,
        userAvatar: (getStored('userMealCouponInfo') || undefined)?.avatar,
        ...(type === '1' && {
          payChannel: payNumEnums[channel],
          bonusPoints,
          consumeCouponNum,
          couponMealInflatedValue,
        }),
      }
    }
    const { ordernum } = order
    return payment.open({
      price: amount.value,
      way,
      onFailed: fail,
      onRefused: ({ code }: ApiEnvelope) => {
        if (ends.includes(code) && order.ordernum) void end(order.ordernum)
      },
      ...(ordernum ? { ordernum } : { place: (channel) => order.place(wishFor(channel)) }),
    })
  }

  /** Shows the order that there is, with its own amount. */
  function reopen(wish: NewMealOrder) {
    amount.value = wish.orderAmount
    return openSheet()
  }

  /** An order of another amount may have been placed, even without a word of its number. It is given up, unless it is paid. */
  async function giveUpOther(wanted: Yuan) {
    const { wish } = order
    if (!wish || decimalMath.compare(wish.orderAmount, wanted) === 0) return true
    const typeOrderNo = await order.place(wish)
    if (payment.isAwaited(typeOrderNo)) {
      if (!(await isOpen(typeOrderNo))) return !paid.value
      if (!(await confirmUnpaid(wish.orderAmount))) return void (await reopen(wish))
    }
    await withRefusal(api.cancelMealOrder({ typeOrderNo }))
    return !(await isOpen(typeOrderNo)) && !paid.value
  }

  /** One thing at a time. */
  const alone = useSubmit((run: () => Promise<unknown>) => run())

  /** The order that was there before the page opened. */
  let earlier = order.ordernum
  async function followEarlier() {
    const { wish } = order
    if (!earlier || !wish) return
    const isAwaited = (await isOpen(earlier)) && payment.isAwaited(earlier)
    earlier = undefined
    if (isAwaited) await reopen(wish)
  }

  const buy = (wanted: Yuan) =>
    alone(async () => {
      await payment.ended()
      await followEarlier()
      if (paid.value || payment.show || !(await giveUpOther(wanted))) return
      amount.value = wanted
      await openSheet()
    })

  onMounted(() => {
    if (paid.value) finish(paid.value)
    else if (step.value === 'first') void alone(followEarlier)
  })
  onShow(() => {
    if (step.value === 'first' || paid.value || payment.show) return
    step.value = 'again'
    void openSheet()
  })
  watch(
    () => payment.show,
    (shows) => {
      if (shows || paid.value || step.value !== 'again') return
      step.value = 'first'
      $common.routerJump(mealListPage(type))
    },
  )

  return {
    shop,
    rates,
    product,
    payment,
    buy,
    get busy() {
      return alone.busy
    },
    /** Without it nothing can be ordered. */
    get missing() {
      return needed.find((record) => !record.data && !isWithout(record))
    },
  }
}

/** Older links carry the whole restaurant. */
const shopIdOf = (shopData?: string) => String(readRecord<{ shopId?: unknown }>(shopData)?.shopId ?? '')
