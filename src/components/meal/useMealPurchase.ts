import { watch } from 'vue'
import { addressOf, onLoad, onShow, useKept, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { mealOrdersApi, type MealOrderType, type NewMealOrder } from '@/common/api/mealOrders'
import { mealRestaurantsApi, type MealRates, type Restaurant } from '@/common/api/mealRestaurants'
import { decimalMath } from '@/common/decimal'
import { mealKinds, mealListPage, payNumEnums } from '@/common/meals/kinds'
import { orRefusal, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { getStored } from '@/common/stored'
import { useOrderOnce } from '../payment/useOrderOnce'
import { usePayment } from '../payment/usePayment'
import { useRecord } from '../useRecord'
import { useSubmit } from '../useSubmit'
import { mealPay } from './mealPay'

/** With these the server says that an order can be paid no more. */
const failures: unknown[] = [40312, 40313, 40314, 40315]

/**
 * Pays for something at the restaurant that the page was opened for: a bill, money to store, coupons. One amount is one
 * order, however often it is tapped, closed or paid again; another amount gives up the order before it.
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
  const product = useRecord(() => api.mealGetProductByShopId({ id: shopId }))
  onLoad((_, handed) => {
    const known = handed as { shop?: Restaurant; rates?: MealRates } | undefined
    shop.data = known?.shop
    rates.data = known?.rates
    for (const record of [shop, rates, product]) if (!record.data) void record.load()
  })

  const order = useOrderOnce(async (wish: NewMealOrder, key) => {
    const reply = await orRefusal(api.mealCreateBuyOrder(wish, key))
    return reply.success ? { ...reply, data: { order_num: reply.data } } : reply
  })
  const amount = useKept<Yuan>('due', 0)
  /** It has failed: whoever comes back is asked to pay again, and who will not finds the order in its list. */
  let step: 'first' | 'failed' | 'again' | 'done' = 'first'

  function finish(buyOrderNo: string) {
    step = 'done'
    order.forget()
    $common.routerJump(addressOf('/pages_meal_coupon/payresult/success', { buyOrderNo, type }), 'reLaunch')
  }
  const payment = usePayment(({ ordernum }) => finish(ordernum))

  function fail() {
    step = 'failed'
    payment.close()
    $common.routerJump('/pages_meal_coupon/payresult/error')
  }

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
        if (!failures.includes(code)) return
        // It is over: the next tap begins another.
        order.forget()
        fail()
      },
      ...(ordernum ? { ordernum } : { place: (channel) => order.place(wishFor(channel)) }),
    })
  }

  /**
   * An order of another amount may have been placed, even without a word of its number. It is given up, unless it has
   * been paid after all.
   */
  async function giveUpOther(wanted: Yuan) {
    if (!order.wish || decimalMath.compare(order.wish.orderAmount, wanted) === 0) return true
    const typeOrderNo = await order.place(order.wish)
    const { success } = await orRefusal(api.cancelMealOrder({ typeOrderNo }))
    if (success) order.forget()
    else finish(typeOrderNo)
    return success
  }

  const buy = useSubmit(async (wanted: Yuan) => {
    if (!(await giveUpOther(wanted))) return
    amount.value = wanted
    await openSheet()
  })

  onShow(() => {
    if (step !== 'failed') return
    step = 'again'
    void openSheet()
  })
  watch(
    () => payment.show,
    (shows) => {
      if (shows || step !== 'again') return
      step = 'first'
      $common.routerJump(mealListPage(type))
    },
  )

  return { shop, rates, product, payment, buy }
}

/** Older links carry the whole restaurant. */
function shopIdOf(shopData = '') {
  try {
    return String((JSON.parse(shopData) as { shopId?: unknown }).shopId ?? '')
  } catch {
    return ''
  }
}
