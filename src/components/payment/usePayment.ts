import { shallowReactive } from 'vue'
import { hideLoading, onShow, onUnload, showLoading, toast, useKept } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { paymentApi } from '@/common/api/payment'
import { decimalMath } from '@/common/decimal'
import { answerOf, Told } from '@/common/reply'
import { useApp } from '@/common/services'
import { setStored } from '@/common/stored'
import { useSubmit } from '../useSubmit'
import { channelOf, weChat } from './channels'
import { unifiedPay, type PayChannel, type PayWay } from './payWays'
import { startPayment } from './startPayment'

declare module '@/common/stored' {
  interface Stored {
    /** What kind of order was paid last: the page after a payment in another app leads on by it. */
    orderType: 'memberOrder' | 'firmOrder' | 'storeOrder' | 'fastOrder'
  }
}

/** What is to be paid: an order that exists, or one that is placed as soon as a channel has been chosen for it. */
export type Bill = {
  price: Yuan
  orderType: 'memberOrder' | 'firmOrder' | 'storeOrder' | 'fastOrder'
  /** The shop's channels, unless given. */
  way?: PayWay
  /** The servers take no money for the order: it may have been paid or given up elsewhere. */
  onRefused?: () => unknown
} & ({ ordernum: string } | { place: (paymentChannel: number) => Promise<string> })

export interface PaySheetResult {
  /** 2 paid, 1 to be paid later. */
  type: 1 | 2
  /** The code of what it was paid with, where that is known. */
  payt?: number
  price: Yuan
  ordernum: string
}

export type Payment = ReturnType<typeof usePayment>

const notPossible = '暂不支持该支付方式，请选择其他方式'
const moments = (count: number) => new Promise<void>((done) => setTimeout(done, count * 1000))

/**
 * Payments of a page. An order is placed once and then paid: whatever goes wrong on the way, the next tap asks
 * whether the money has come in, and if not, pays that same order.
 *
 *   const payment = usePayment((result) => …)
 *   <button @click="payment.open({ price, ordernum, orderType: 'memberOrder' })">去付款</button>
 *   <pay-sheet :payment="payment" />
 */
export function usePayment(onResult: (result: PaySheetResult) => void) {
  const services = useApp()
  const { queryUnionPayOrderState } = bindApi(paymentApi, services)
  let bill: Bill | undefined
  let way = unifiedPay()(services)
  let ordernum = ''
  /** With what an order is being paid, by its number, while nobody knows how that ended. */
  const started = useKept<Record<string, number | undefined>>('payments', {})
  const noteStart = (payt?: number) => (started.value = { ...started.value, [ordernum]: payt })

  /** Some payment services never answer when the person leaves them by hand. */
  let cameBack = () => {}
  const leftByHand = () => new Promise<void>((done) => (cameBack = done)).then(() => moments(5))
  onShow(() => {
    cameBack()
    // Whoever has closed the sheet sees on the page what has become of his order.
    if (payment.show && payment.inDoubt) void payment.ask()
  })
  let isClosed = false
  onUnload(() => (isClosed = true))

  function report(type: 1 | 2, payt = started.value[ordernum]) {
    if (!bill || isClosed) return
    payment.show = false
    onResult({ type, payt, price: bill.price, ordernum })
  }

  /**
   * Whether the money has come in. A partner tells the mall only after a moment, and a server may not know an order
   * that has just been placed: only where money may be on its way nothing goes on without its answer.
   */
  async function isPaid({ patience = 1, isNew = false } = {}) {
    for (let asked = 1; ; asked++) {
      const reply = await queryUnionPayOrderState({ orderId: ordernum })
      if (reply?.success && reply.data === 1) return true
      const isUnsure = reply ? !reply.success && payment.inDoubt : !isNew
      if (isUnsure && (!reply || asked >= patience)) {
        void toast(reply?.message ?? '')
        throw new Told()
      }
      if (asked >= patience) return false
      await moments(1.5)
    }
  }

  async function pay(bill: Bill, channel: PayChannel) {
    const { road, payt = channel.code } = channelOf(channel.code)
    const isNew = !ordernum
    if (!road) return toast(notPossible)
    // Funds pay as the order is placed, and then no more.
    const isFromFunds = road === 'funds'
    if (isNew && 'place' in bill) {
      ordernum = await bill.place(channel.code)
      if (!isFromFunds)
        payment.channels = payment.channels.filter(({ code }) => channelOf(code).road !== 'funds')
    }
    // An earlier payment may have gone through after all.
    if (await isPaid({ isNew: isNew && !isFromFunds, patience: isFromFunds ? 3 : 1 }))
      return report(2, isFromFunds ? payt : undefined)
    if (isFromFunds) return toast(notPossible)
    if (road === 'later') return report(1, payt)
    // Whoever has closed the sheet meanwhile does not want to pay now.
    if (!payment.show) return undefined
    if (road === 'bank') {
      noteStart(payt)
      return services.$common.routerJump(`/pages_user/unionPay/unionPay?orderId=${ordernum}`)
    }

    const ticket = await way.ticket(channel, ordernum).catch((error: unknown) => {
      if (error instanceof Told && error.reply) void bill.onRefused?.()
      throw error
    })
    if (!payment.show) return undefined
    noteStart(payt)
    const end = await Promise.race([startPayment(services, channel.code, ticket), leftByHand()])
    if (end === 'away') return undefined
    const isOver = end !== undefined && end !== 'paid'
    if (isOver) noteStart(undefined)
    if (end === 'paid' || (await isPaid())) return report(2, payt)
    return isOver && toast(end === 'cancelled' ? '取消支付' : end.failed)
  }

  /** One thing at a time: whatever pays or asks, further taps wait for its end. */
  const alone = useSubmit((run: () => Promise<unknown>) => run())

  const payment = shallowReactive({
    show: false,
    price: 0 as Yuan,
    channels: [] as PayChannel[],
    state: 'loading' as 'loading' | 'failed' | 'ready',
    chosen: undefined as PayChannel | undefined,
    /** A payment has been started, and nobody knows yet how it ended. */
    get inDoubt() {
      return started.value[ordernum] !== undefined
    },
    get busy() {
      return alone.busy
    },

    open(opened: Bill) {
      if (alone.busy) return toast('支付处理中，请稍候')
      bill = opened
      ordernum = 'ordernum' in opened ? opened.ordernum : ''
      way = (opened.way ?? unifiedPay())(services)
      payment.price = opened.price
      payment.chosen = undefined
      payment.show = true
      return payment.load()
    },
    close: () => void (payment.show = false),
    async load() {
      const asked = way
      payment.state = 'loading'
      const channels = await answerOf(asked.list())
      if (asked !== way) return
      payment.channels = channels ?? []
      payment.state = channels ? 'ready' : 'failed'
    },
    isTooShort: ({ available }: PayChannel) =>
      available !== undefined && decimalMath.compare(available, payment.price) < 0,
    choose(channel: PayChannel) {
      if (channel.page) services.$common.routerJump(channel.page, 'redirectTo')
      else payment.chosen = channel
    },
    /** "去支付" */
    pay() {
      const { chosen, price } = payment
      // A tap may still reach a sheet that is closing.
      if (!bill || !payment.show) return
      if (!chosen) return toast('请选择支付方式')
      if (chosen.code === weChat && chosen.limit && decimalMath.compare(price, chosen.limit) > 0)
        return toast(`单次支付限额${chosen.limit}元`)
      setStored('orderType', bill.orderType)
      const due = bill
      return alone(() => pay(due, chosen))
    },
    /** Asks whether a payment that was started has gone through. */
    ask: () =>
      alone(async () => {
        showLoading('正在查询支付结果...')
        try {
          if (await isPaid({ patience: 3 })) report(2)
        } finally {
          hideLoading()
        }
      }),
  })
  return payment
}
