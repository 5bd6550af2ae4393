import { shallowReactive } from 'vue'
import { modal, onLoad, onShow, osName, toast, usePageState } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { firePowerApi, type LivePayChannel } from '@/common/api/firePower'
import { responseOf, isLoginExpired, ReportedError } from '@/common/reply'
import { useApp } from '@/common/services'
import { confirmUnpaid } from '../payment/confirmUnpaid'
import { useOrderOnce } from '../payment/useOrderOnce'
import { usePayment } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { firePowerWay } from './firePowerWay'

interface Wish {
  /** In yuan. */
  amount: number
  payChannel: LivePayChannel
}

export type Recharge = ReturnType<typeof useRecharge>

/**
 * Buys fire power: once for each amount, whatever happens on the way. Of a payment whose end nobody has heard, the
 * portal is asked until it tells, also from another page; only then is another amount offered without a word. It lives
 * with its page, and a `<recharge-form>` may come and go:
 *
 *   const recharge = useRecharge(2, loadBalance)
 *   <recharge-form :recharge="recharge" />
 */
export function useRecharge(
  /** 1 in a live room, 2 in the wallet. */
  where: 1 | 2,
  onPaid: () => unknown,
) {
  const services = useApp()
  const api = useApi(firePowerApi)
  const isIos = osName() === 'ios'
  const payDevice = isIos ? 2 : 1

  const order = useOrderOnce(
    async ({ amount, payChannel }: Wish, key) => {
      const reply = await api.createRecharge({ payChannel, rechargePortal: where, amount, payDevice }, key)
      return reply?.success ? { ...reply, data: reply.data && { order_num: reply.data.orderNo } } : reply
    },
    { about: 'fire power' },
  )

  /** It is told until it has been read: who misses it, by a reload or another notice, would buy the same again. */
  const isNews = usePageState('bought', false)
  async function tell() {
    void onPaid()
    await modal({ content: '充值成功!', showCancel: false, confirmText: '知道了' })
    isNews.value = false
  }
  function finish() {
    order.forget()
    isNews.value = true
    void tell()
  }
  const payment = usePayment(finish)

  /** Nobody can pay it any more: the next tap places another. */
  function giveUp() {
    order.forget()
    payment.close()
  }
  /** Why it takes no money. That may have come in by another way: then the fire power is there. */
  function end(why: string) {
    void toast(why)
    giveUp()
    void onPaid()
  }

  /** What has become of the order that there is. Answers whether it may still be paid. */
  async function isOpen(ordernum: string) {
    const state = await firePowerWay()(services)
      .state(ordernum)
      .catch((error: unknown) => {
        // A portal that does not know it leaves it to the person. Who has to sign in again has learnt nothing.
        if (error instanceof ReportedError && error.reply && !isLoginExpired(error.reply.code))
          return 'unpaid' as const
        throw error
      })
    if (state === 'unpaid') return true
    if (state === 'paid') finish()
    else end(state.failed)
    return false
  }

  async function endRefused() {
    const { ordernum } = order
    if (ordernum && (await isOpen(ordernum)) && !payment.isAwaited(ordernum)) giveUp()
  }

  function openSheet(amount: number, productId?: string) {
    return payment.open({
      price: amount,
      way: firePowerWay(productId),
      ordernum: order.ordernum,
      place: (channel) => order.place({ amount, payChannel: channel as LivePayChannel }),
      onFailed: end,
      // Its state may have changed meanwhile; else it cannot be paid in this way.
      onRefused: () => responseOf(endRefused()),
    })
  }

  const isAwaited = () => Boolean(order.ordernum && payment.isAwaited(order.ordernum))

  /** Another amount takes the place of an order that is surely not paid. */
  async function giveUpOther(wanted: number) {
    const { wish } = order
    if (!wish || wish.amount === wanted) return true
    const ordernum = await order.place(wish)
    if (payment.isAwaited(ordernum)) {
      if (!(await isOpen(ordernum))) return false
      if (!(await confirmUnpaid(wish.amount))) return void (await openSheet(wish.amount))
    }
    giveUp()
    return true
  }

  const buy = useSubmit(async (amount: number, productId?: string) => {
    if (!(await giveUpOther(amount))) return
    await openSheet(amount, productId)
    // The App Store asks by itself.
    if (isIos) void payment.pay()
  })

  /** For who has come back from paying, or opens the page again. */
  const follow = useSubmit(async () => {
    const { ordernum } = order
    if (ordernum && isAwaited() && !payment.show && (await isOpen(ordernum))) void toast('待支付')
  })
  onLoad(() => isNews.value && tell())
  onShow(follow)

  return shallowReactive({
    where,
    payment,
    buy,
    follow,
    /** The amount of which nobody knows yet whether it has been paid. */
    get awaited() {
      return isAwaited() ? order.wish?.amount : undefined
    },
    get busy() {
      return buy.busy || payment.busy
    },
  })
}
