import { shallowReactive } from 'vue'
import { modal, onShow, osName, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { firePowerApi, type LivePayChannel } from '@/common/api/firePower'
import { useOrderPayment } from '../payment/useOrderPayment'
import { useSubmit } from '../useSubmit'
import { firePowerWay } from './firePowerWay'

interface RechargeInput {
  /** In yuan. */
  amount: number
  payChannel: LivePayChannel
}

export type Recharge = ReturnType<typeof useRecharge>

/**
 * Buys fire power, once for each tap on "去支付" whatever goes wrong. While the result of a payment is pending, also on
 * another page, the buyer is asked about it before another amount is charged. It lives with its page, and a
 * `<recharge-form>` may come and go:
 *
 *   const recharge = useRecharge(2, loadBalance)
 *   <recharge-form :recharge="recharge" />
 */
export function useRecharge(
  /** 1 in a live room, 2 in the wallet. */
  where: 1 | 2,
  onPaid: () => unknown,
) {
  const api = useApi(firePowerApi)
  const isIos = osName() === 'ios'
  const payDevice = isIos ? 2 : 1
  /** What the buyer has chosen last. */
  const chosen: { amount: number; productId?: string } = { amount: 0 }

  const order = useOrderPayment<RechargeInput>({
    sessionKey: 'fire power',
    async send({ amount, payChannel }, key) {
      const reply = await api.createRecharge({ payChannel, rechargePortal: where, amount, payDevice }, key)
      return reply?.success ? { ...reply, data: reply.data && { order_num: reply.data.orderNo } } : reply
    },
    draft() {
      const { amount } = chosen
      return { price: amount, inputFor: (channel) => ({ amount, payChannel: channel as LivePayChannel }) }
    },
    priceOf: ({ amount }) => amount,
    provider: () => firePowerWay(chosen.productId),
    async onResult(): Promise<void> {
      void onPaid()
      await modal({ content: '充值成功!', showCancel: false, confirmText: '知道了' })
      order.forget()
    },
    onFailed(reason) {
      void toast(reason)
      startOver()
      // The money may have come in by another way.
      void onPaid()
    },
    // The portal does not take its money in the chosen way.
    onRefused(state): void {
      if (state === 'unpaid' && !order.isPending) startOver()
    },
  })
  const { payment } = order

  /** The next tap places a new order. */
  function startOver() {
    order.forget()
    payment.close()
  }

  const buy = useSubmit(async (amount: number, productId?: string) => {
    Object.assign(chosen, { amount, productId })
    if (order.input && order.input.amount !== amount) await order.abandon()
    if (order.isPaid) return
    await order.open()
    // The App Store shows its own sheet.
    if (isIos) void payment.pay()
  })

  /** After a payment in another app, or on another page. */
  const follow = useSubmit(async () => {
    if (order.isPending && !payment.show && (await order.refresh()) === 'unpaid') void toast('待支付')
  })
  onShow(follow)

  return shallowReactive({
    where,
    payment,
    buy,
    follow,
    /** The amount whose payment has no known result yet. */
    get awaited() {
      return order.isPending ? order.input?.amount : undefined
    },
    get busy() {
      return buy.busy || payment.busy
    },
  })
}
