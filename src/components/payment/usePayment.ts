import { reactive, watch } from 'vue'
import { hideLoading, onShow, onUnload, showLoading, toast } from '@/kit'
import type { Yuan } from '@/common/api/goods'
import { decimalMath } from '@/common/decimal'
import { ReportedError, responseOf, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { setStored, type Stored } from '@/common/stored'
import { useSubmit } from '../useSubmit'
import { confirmUnpaid } from './confirmUnpaid'
import { unifiedPay, type PayChannel, type PayState, type PayWay } from './payWays'
import { isReceiptKept } from './receipts'
import { startPayment, type PaymentEnd } from './startPayment'
import type { PlacedOrder } from './useOrderOnce'
import { usePaySheet } from './usePaySheet'
import { seconds, useStartedPayments, type StartedPayment } from './useStartedPayments'

declare module '@/common/stored' {
  interface Stored {
    /** The kind of order that was paid last: the page after a payment in another app leads on by it. */
    orderType: 'memberOrder' | 'firmOrder' | 'storeOrder' | 'fastOrder'
  }
}

/**
 * What is to be paid: an order that exists, or one that is placed as soon as a channel has been chosen. An order that
 * exists and can still be replaced has both `ordernum` and `place`.
 */
export type Bill = {
  price: Yuan
  /** For the mall's own orders. */
  orderType?: Stored['orderType']
  /** The server that takes the money. Default: the mall, with the channels of the shop. */
  way?: PayWay
  /** The server refuses money for the order, which may have been paid or cancelled elsewhere. */
  onRefused?: (reply: ApiEnvelope) => unknown
  /** The payment has failed. Default: a toast says why, and the sheet stays open. */
  onFailed?: (reason: string) => unknown
} & ({ ordernum: string } | { place: (paymentChannel: number) => Promise<PlacedOrder>; ordernum?: string })

export interface PaySheetResult {
  /** 2 paid, 1 to be paid later. */
  type: 1 | 2
  /** The code of the channel that was used, where it is known. */
  payt?: number
  price: Yuan
  ordernum: string
}

export type Payment = ReturnType<typeof usePayment>

const unsupported = '暂不支持该支付方式，请选择其他方式'

/**
 * Payments of a page, at any server (`way`). An order is placed once and paid once: after whatever went wrong, the next
 * tap first asks whether the money has come in, and then pays the same order.
 *
 *   const payment = usePayment((result) => …)
 *   <button @click="payment.open({ price, ordernum, orderType: 'memberOrder' })">去付款</button>
 *   <pay-sheet :payment="payment" />
 *
 * For orders that the page itself places there is `useOrderPayment`. An area may draw a sheet of its own, or none where
 * there is only one channel: it calls `choose` and `pay` itself.
 */
export function usePayment(onResult: (result: PaySheetResult) => void, started = useStartedPayments()) {
  const services = useApp()
  const { way, ...sheet } = usePaySheet()
  let bill: Bill | undefined
  let ordernum = ''

  let markReturn = () => {}
  /** Some payment services never report a payment that the buyer has left by hand. */
  async function leftByHand(): Promise<PaymentEnd> {
    await new Promise<void>((done) => (markReturn = done))
    await seconds(5)
    return 'unknown'
  }
  onShow(() => {
    markReturn()
    // Once the sheet is closed, the page itself shows the order's state.
    if (payment.show && payment.isPending) void payment.ask()
  })
  let hasLeft = false
  onUnload(() => (hasLeft = true))

  function report(type: 1 | 2, payt = started.of(ordernum)?.payt) {
    if (!bill) return
    // The payment stays noted, so that a page that goes on with this order reports it again.
    if (hasLeft) return void (type === 2 && toast('支付成功'))
    if (type === 2) started.forget(ordernum)
    sheet.close()
    onResult({ type, payt, price: bill.price, ordernum })
  }

  function conclude(state: PayState, payt?: number) {
    if (state === 'paid') return report(2, payt)
    if (typeof state === 'string') return undefined
    return bill?.onFailed ? bill.onFailed(state.failed) : toast(state.failed)
  }

  /** From the tap on "去支付" to the result. */
  async function payBill(due: Bill, channel: PayChannel) {
    const { method, code, payt = code } = channel
    if (!method) return toast(unsupported)
    if (way.value.agree && !(await way.value.agree(channel))) return undefined
    const isNew = await placeOrder(due, channel)
    // A franchise store's funds have paid for the order as it was placed.
    if (isNew && method === 'funds') return report(2, payt)
    if (!isNew && !(await isStillDue(channel))) return undefined
    if (method === 'funds') return toast(unsupported)
    if (method === 'later') return report(1, payt)
    return takeMoney(due, channel)
  }

  /** Places the order if it does not exist. Resolves to whether nobody can have paid for it yet. */
  async function placeOrder(due: Bill, { code }: PayChannel) {
    if (ordernum || !('place' in due)) return false
    const placed = await due.place(code)
    ordernum = placed.ordernum
    // Funds pay for an order only as it is placed.
    sheet.channels.value = sheet.channels.value.filter(({ method }) => method !== 'funds')
    return placed.isNew
  }

  /** Looks for an earlier payment of the order, which may have gone through although the app did not learn of it. */
  async function isStillDue({ method, code, payt = code }: PayChannel) {
    const isByFunds = method === 'funds'
    const state = await started.findState(way.value, ordernum, { looks: isByFunds ? 3 : 1 })
    const isOver = typeof state === 'object' && state.isOver
    if (state === 'paid' || isOver) conclude(state, isByFunds ? payt : undefined)
    else if (isReceiptKept(ordernum)) void toast('已付款，正在等待到账，请稍后查询')
    else return true
    return false
  }

  /** Starts a payment by the chosen channel, and reports how it has ended. */
  async function takeMoney(due: Bill, channel: PayChannel) {
    const { code, payt = code } = channel
    const last = started.of(ordernum)
    // Paying again by the same channel is safe. Another one could charge the buyer twice.
    const isSwitching = last !== undefined && last.code !== code
    if (isSwitching && !(await confirmUnpaid(due.price, { no: '再等等' }))) return undefined
    // The buyer has closed the sheet meanwhile.
    if (!payment.show) return undefined
    const ticket = await getTicket(due, channel, isSwitching ? undefined : last)
    if (ticket.method === 'balance') return report(2, payt)
    if (!payment.show) return undefined
    if (!ticket.isDeposit) started.note(ordernum, { code, payt, payment: ticket.payment })
    const end = await Promise.race([startPayment(services, ordernum, ticket), leftByHand()])
    if (end === 'away') return undefined
    if (end === 'paid') return report(2, payt)
    // The account has been filled up: the next tap pays from it.
    if (end === 'unknown' && ticket.isDeposit) return sheet.load()
    if (end === 'unknown') return conclude(await started.findState(way.value, ordernum, { looks: 3 }), payt)
    // A cancelled payment may have gone through before that.
    const state = await started.findState(way.value, ordernum, { hasEnded: true, payment: ticket.payment })
    if (state === 'paid') return report(2, payt)
    started.forget(ordernum)
    return toast(end === 'cancelled' ? '取消支付' : end.failed)
  }

  /** Asks the server for a payment. After a refusal only the `last` payment may still be under way. */
  async function getTicket(due: Bill, channel: PayChannel, last: StartedPayment | undefined) {
    const { method, code, payt = code } = channel
    // The server takes this money before it responds.
    if (method === 'balance') started.note(ordernum, { code, payt })
    try {
      return await way.value.ticket(channel, ordernum)
    } catch (error) {
      if (error instanceof ReportedError && error.reply) {
        started.note(ordernum, last)
        void due.onRefused?.(error.reply)
      }
      throw error
    }
  }

  /** Runs one payment or query at a time; further taps do nothing until it has ended. */
  const alone = useSubmit((run: () => Promise<unknown>) => run())

  const payment = reactive({
    ...sheet,
    /** Whether a payment of the order was started and its result is not known yet. */
    get isPending(): boolean {
      return payment.isPendingFor(ordernum)
    },
    isPendingFor: (order: string) => started.of(order) !== undefined,
    get busy() {
      return alone.busy
    },
    /** Resolves when no payment or query is running any more. */
    async ended() {
      if (alone.busy) await new Promise((done) => watch(() => alone.busy, done, { once: true }))
    },

    open(opened: Bill) {
      if (alone.busy) return toast('支付处理中，请稍候')
      bill = opened
      ordernum = opened.ordernum ?? ''
      return sheet.open(opened.price, opened.way)
    },
    /** Another amount is due: the next payment places a new order. Does nothing while a payment is pending. */
    reprice(price: Yuan) {
      if (!bill || alone.busy || payment.isPending) return
      bill = { ...bill, price }
      if ('place' in bill) ordernum = ''
      payment.price = price
    },
    /** Whether an order of the mall can be cancelled: neither the mall nor the buyer knows of a payment. */
    async isUnpaid(order: string, price: Yuan) {
      await payment.ended()
      if (!payment.isPendingFor(order)) return true
      const state = await responseOf(started.findState(unifiedPay()(services), order))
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
      return alone(() => payBill(due, chosen))
    },
    /** Asks whether a payment that was started has gone through. */
    ask: () =>
      alone(async () => {
        showLoading('正在查询支付结果...')
        try {
          conclude(await started.findState(way.value, ordernum, { looks: 3 }))
        } finally {
          hideLoading()
        }
      }),
  })
  return payment
}
