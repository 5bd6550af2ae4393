import { reactive, shallowReactive, watch } from 'vue'
import { modal, onUnload, scanCode, toast, usePageState } from '@/kit'
import { counterApi, type CounterChannel } from '@/common/api/counter'
import { useApi } from '@/common/api/endpoint'
import { paymentApi } from '@/common/api/payment'
import { currentUser } from '@/common/signIn/user'
import { useOrderOnce } from '@/components/payment/useOrderOnce'
import { ensurePermission } from '@/components/permission/ensurePermission'
import { useSubmit } from '@/components/useSubmit'

interface Sale {
  amount: string
  remark: string
}

const isSame = (a: Sale, b: Sale) => a.amount === b.amount && a.remark === b.remark
/** Maximum number of payment checks, two seconds apart: three minutes. */
const maxChecks = 90
const pause = () => new Promise<void>((done) => setTimeout(done, 2000))

/**
 * Takes a payment by scanning the code on the customer's phone. A sale is one order, however often its payment is
 * tried: each new attempt first checks whether an earlier one has succeeded.
 */
export function useCollection() {
  /** The current sale. Cleared once it is paid, so that returning to the form cannot charge it again. */
  const sale: Sale = reactive({ amount: usePageState('amount', ''), remark: usePageState('remark', '') })
  const api = useApi({ ...counterApi, ...paymentApi })
  const order = useOrderOnce({
    request: {
      kind: 'counter order',
      send: ({ amount, remark, channel }: Sale & { channel: CounterChannel }, key) =>
        api.createCounterOrder(
          {
            amount,
            buyerMessage: remark,
            paymentChannel: channel,
            sellGroupType: 16,
            wlStatus: 1,
            shopId: currentUser()?.shopId ?? '',
            userId: 0,
            orderSource: 'KELVO_APP',
          },
          key,
        ),
      // Money is taken only by the scan, which needs the order's number. A lost order stays unpaid.
      trace: ({ amount }) => amount,
      nameOf: (amount) => `¥${amount}的收款`,
    },
  })
  /** Whether a payment for the current order has been requested. */
  const isPaymentRequested = usePageState('asked', false)
  /** Number of the latest attempt. Only its result is followed. */
  let latestAttempt = 0
  onUnload(() => latestAttempt++)

  /**
   * The received amount, kept until the merchant has closed the message. Otherwise the customer might be charged again
   * after a reload.
   */
  const received = usePageState('received', '')
  const result = shallowReactive({
    show: Boolean(received.value),
    /** `unknown`: the servers return no result. */
    state: (received.value ? 'paid' : 'asking') as 'asking' | 'paid' | 'failed' | 'unknown',
    amount: received.value,
    /** Message of the payment service. */
    reason: '',
  })

  watch(
    () => result.show,
    (shows) => shows || (received.value = ''),
  )

  function clearOrder() {
    order.forget()
    isPaymentRequested.value = false
  }
  function showCollected(reason = '') {
    received.value = order.input?.amount ?? ''
    Object.assign(result, { show: true, state: 'paid', amount: received.value, reason })
    clearOrder()
    Object.assign(sale, { amount: '', remark: '' })
  }

  /** Whether the payment has arrived, or undefined when the servers do not know. */
  async function isPaid(orderId: string) {
    const reply = await api.queryUnionPayOrderState({ orderId })
    return reply?.success ? Number(reply.data) === 1 : undefined
  }

  /** The customer may still be entering a password: updates the result as soon as the payment arrives. */
  async function followUp(orderId: string, reason: string) {
    const attempt = ++latestAttempt
    Object.assign(result, { show: true, state: 'asking', amount: order.input?.amount, reason })
    for (let count = 1; result.show && count <= maxChecks; count++) {
      const paid = await isPaid(orderId)
      // With the result closed, the merchant may already be entering the next sale.
      if (attempt !== latestAttempt || !result.show) return
      if (paid) return showCollected()
      if (count >= 3) result.state = paid === undefined ? 'unknown' : 'failed'
      if (result.state === 'unknown') return
      await pause()
      if (attempt !== latestAttempt) return
    }
  }

  /** Checks an earlier attempt before a new one. Resolves to whether there is still money to collect. */
  async function canCollect() {
    const { input, ordernum } = order
    if (!input) return true
    const isNew = !isSame(input, sale)
    if (isPaymentRequested.value && ordernum) {
      const paid = await isPaid(ordernum)
      if (paid === undefined) {
        void toast('暂时查不到上一笔收款的结果，请稍后再试')
        return false
      }
      if (paid && !isNew) {
        showCollected('顾客刚才已付款，没有重复收款')
        return false
      }
      const [title, content] = paid
        ? ['上一笔已收款', `上一笔¥${input.amount}已经收到。现在收取¥${sale.amount}吗？`]
        : ['重新收款', `上一笔¥${input.amount}还没有收到。如顾客正在付款，请等他取消后再收新的金额。`]
      if (paid) clearOrder()
      if (isNew && !(await modal({ title, content }))) return false
    }
    if (isNew) clearOrder()
    return true
  }

  const collect = useSubmit(async (channel: CounterChannel) => {
    latestAttempt++
    if (!(await canCollect())) return
    const { amount, remark } = sale
    const { ordernum } = await order.place({ amount, remark, channel })
    const authCode = (await ensurePermission('CAMERA')) && (await scanCode())
    if (!authCode) return
    isPaymentRequested.value = true
    const reply = await api.takeScanPayment({
      authCode,
      customStr: remark,
      goodsName: '线下商品',
      out_trade_no: ordernum,
      payType: channel,
      total_fee: amount,
    })
    if (reply?.success) showCollected()
    else void followUp(ordernum, reply?.message ?? '')
  })
  return { sale, collect, result }
}
