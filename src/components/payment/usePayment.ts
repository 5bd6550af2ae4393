import { reactive, watch } from 'vue'
import { hideLoading, onShow, onUnload, showLoading, toast } from '@/kit'
import type { Yuan } from '@/common/api/goods'
import { decimalMath } from '@/common/decimal'
import { responseOf, ReportedError, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { setStored, type Stored } from '@/common/stored'
import { useSubmit } from '../useSubmit'
import { unifiedPay, type PayChannel, type PayState, type PayWay } from './payWays'
import { isReceiptKept } from './receipts'
import { confirmUnpaid } from './confirmUnpaid'
import { startPayment } from './startPayment'
import { moments, useStartedPayments } from './useStartedPayments'
import { usePaySheet } from './usePaySheet'

declare module '@/common/stored' {
  interface Stored {
    /** What kind of order was paid last: the page after a payment in another app leads on by it. */
    orderType: 'memberOrder' | 'firmOrder' | 'storeOrder' | 'fastOrder'
  }
}

/**
 * What is to be paid: an order that exists, or one that is placed as soon as a channel has been chosen for it. One that
 * has been placed, and can still give way to another, has both.
 */
export type Bill = {
  price: Yuan
  /** Of the mall's own orders. */
  orderType?: Stored['orderType']
  /** The mall's, with the channels of the shop, unless given. */
  way?: PayWay
  /** The servers take no money for the order: it may have been paid or given up elsewhere. */
  onRefused?: (reply: ApiEnvelope) => unknown
  /** The server says that the payment has failed. Without this a notice tells why, and the sheet stays for another. */
  onFailed?: (why: string) => unknown
} & ({ ordernum: string } | { place: (paymentChannel: number) => Promise<string>; ordernum?: string })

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

/**
 * Payments of a page, at any server (`way`). An order is placed once and then paid: whatever goes wrong on the way, the
 * next tap asks whether the money has come in, and if not, pays that same order.
 *
 *   const payment = usePayment((result) => …)
 *   <button @click="payment.open({ price, ordernum, orderType: 'memberOrder' })">去付款</button>
 *   <pay-sheet :payment="payment" />
 *
 * An area may draw a sheet of its own, or none where there is one way to pay: it calls `choose` and `pay` itself.
 */
export function usePayment(onResult: (result: PaySheetResult) => void) {
  const services = useApp()
  const begun = useStartedPayments()
  const { way, ...sheet } = usePaySheet()
  let bill: Bill | undefined
  let ordernum = ''

  /** Some payment services never answer when the person leaves them by hand. */
  let cameBack = () => {}
  const leftByHand = async () => {
    await new Promise<void>((done) => (cameBack = done))
    await moments(5)
    return 'unknown' as const
  }
  onShow(() => {
    cameBack()
    // Whoever has closed the sheet sees on the page what has become of his order.
    if (payment.show && payment.inDoubt) void payment.ask()
  })
  let isClosed = false
  onUnload(() => (isClosed = true))

  function report(type: 1 | 2, payt = begun.of(ordernum)?.payt) {
    if (!bill) return
    // Who has left may miss it. Where he goes on, he is told again before he pays once more.
    if (isClosed) return void (type === 2 && toast('支付成功'))
    // The app may be loaded anew before the person has read it: then this page tells him.
    if (type === 2) setTimeout(begun.forget, 1000, ordernum)
    sheet.close()
    onResult({ type, payt, price: bill.price, ordernum })
  }

  /** Tells what the server has said of a payment. */
  function conclude(state: PayState, payt?: number) {
    if (state === 'paid') return report(2, payt)
    if (state === 'unpaid') return undefined
    return bill?.onFailed ? bill.onFailed(state.failed) : toast(state.failed)
  }

  async function pay(bill: Bill, channel: PayChannel) {
    const { method, code, payt = code } = channel
    const isNew = !ordernum
    if (!method) return toast(notPossible)
    if (way.value.agree && !(await way.value.agree(channel))) return undefined
    // Funds pay as the order is placed, and then no more.
    const isFromFunds = method === 'funds'
    if (isNew && 'place' in bill) {
      ordernum = await bill.place(code)
      if (!isFromFunds)
        sheet.channels.value = sheet.channels.value.filter((offered) => offered.method !== 'funds')
    }
    // An earlier payment may have gone through after all.
    const asked = { isNew: isNew && !isFromFunds, patience: isFromFunds ? 3 : 1 }
    const earlier = await begun.findState(way.value, ordernum, asked)
    if (earlier === 'paid') return report(2, isFromFunds ? payt : undefined)
    if (earlier !== 'unpaid' && earlier.isOver) return conclude(earlier)
    if (isFromFunds) return toast(notPossible)
    if (isReceiptKept(ordernum)) return toast('已付款，正在等待到账，请稍后查询')
    if (method === 'later') return report(1, payt)
    // The same cashier knows what it has taken; another would take it twice.
    const isElsewhere = (begun.of(ordernum)?.code ?? code) !== code
    if (isElsewhere && !(await confirmUnpaid(bill.price, { no: '再等等' }))) return undefined
    // Whoever has closed the sheet meanwhile does not want to pay now.
    if (!payment.show) return undefined
    const doubt = isElsewhere ? undefined : begun.of(ordernum)
    // This money the server takes itself, before it answers.
    if (method === 'balance') begun.note(ordernum, { code, payt })
    const ticket = await way.value.ticket(channel, ordernum).catch((error: unknown) => {
      if (error instanceof ReportedError && error.reply) {
        begun.note(ordernum, doubt)
        void bill.onRefused?.(error.reply)
      }
      throw error
    })
    if (ticket.method === 'balance') return report(2, payt)
    if (!payment.show) return undefined
    if (!ticket.isDeposit) begun.note(ordernum, { code, payt, payment: ticket.payment })
    const end = await Promise.race([startPayment(services, ordernum, ticket), leftByHand()])
    // The next tap pays, from what stands there now.
    if (ticket.isDeposit && end === 'unknown') return sheet.load()
    if (end === 'away') return undefined
    if (end === 'paid') return report(2, payt)
    if (end === 'unknown') return conclude(await begun.findState(way.value, ordernum, { patience: 3 }), payt)
    // Who has cancelled may have paid before that after all: nobody knows until the server has said so.
    const state = await begun.findState(way.value, ordernum, { hasEnded: true, payment: ticket.payment })
    if (state === 'paid') return report(2, payt)
    begun.forget(ordernum)
    return toast(end === 'cancelled' ? '取消支付' : end.failed)
  }

  /** One thing at a time: whatever pays or asks, further taps wait for its end. */
  const alone = useSubmit((run: () => Promise<unknown>) => run())

  /**
   * Waits for a payment that is under way. Who has cancelled one, closes the sheet and goes on may be faster than the
   * word of it: he would be asked whether he has paid.
   */
  async function ended() {
    if (alone.busy) await new Promise((done) => watch(() => alone.busy, done, { once: true }))
  }

  const payment = reactive({
    ...sheet,
    ended,
    /** A payment has been started, and nobody knows yet how it ended. */
    get inDoubt(): boolean {
      return payment.isAwaited(ordernum)
    },
    /** The same of any order. */
    isAwaited: (order: string) => begun.of(order) !== undefined,
    get busy() {
      return alone.busy
    },

    open(opened: Bill) {
      if (alone.busy) return toast('支付处理中，请稍候')
      bill = opened
      ordernum = opened.ordernum ?? ''
      return sheet.open(opened.price, opened.way)
    },
    /**
     * Another sum is due, for what has not been paid yet: it is placed anew. Answers false while a payment is on its
     * way, which nothing can change.
     */
    reprice(price: Yuan) {
      if (!bill || alone.busy || payment.inDoubt) return false
      bill = { ...bill, price }
      if ('place' in bill) ordernum = ''
      payment.price = price
      return true
    },
    /**
     * Whether an order of the mall can be given up: nobody has paid for it, by what the mall knows, and then by what
     * the person says.
     */
    async isUnpaid(order: string, price: Yuan) {
      await ended()
      if (!payment.isAwaited(order)) return true
      const state = await responseOf(begun.findState(unifiedPay()(services), order))
      if (state === 'unpaid') return confirmUnpaid(price, { no: '暂不取消', warning: '请勿取消订单' })
      if (state === 'paid') void toast('订单已支付')
      return state !== undefined && state !== 'paid'
    },
    /** "去支付" */
    pay() {
      const { chosen, price } = payment
      // A tap may still reach a sheet that is closing.
      if (!bill || !payment.show) return
      if (!chosen) return toast('请选择支付方式')
      if (chosen.method === 'weChat' && chosen.limit && decimalMath.compare(price, chosen.limit) > 0)
        return toast(`单次支付限额${chosen.limit}元`)
      if (bill.orderType) setStored('orderType', bill.orderType)
      const due = bill
      return alone(() => pay(due, chosen))
    },
    /** The person says that he has not paid: unless the server knows better, nothing is awaited any more. */
    disown: () =>
      alone(async () => {
        if ((await begun.findState(way.value, ordernum)) === 'paid') return report(2)
        begun.forget(ordernum)
      }),
    /** Asks whether a payment that was started has gone through. */
    ask: () =>
      alone(async () => {
        showLoading('正在查询支付结果...')
        try {
          conclude(await begun.findState(way.value, ordernum, { patience: 3 }))
        } finally {
          hideLoading()
        }
      }),
  })
  return payment
}
