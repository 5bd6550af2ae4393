import { onMounted } from 'vue'
import { onShow, toast, usePageState } from '@/kit'
import type { Yuan } from '@/common/api/goods'
import { isLoginExpired, ReportedError, responseOf, type ApiEnvelope } from '@/common/reply'
import { useApp } from '@/common/services'
import { confirmUnpaid } from './confirmUnpaid'
import type { PayState, PayWay } from './payWays'
import { useOrderOnce, type OrderOnceOptions } from './useOrderOnce'
import { usePayment, type Bill, type PaySheetResult } from './usePayment'
import { useStartedPayments } from './useStartedPayments'

/** What would be ordered now. It is frozen as the pay sheet opens, so that the buyer pays what the sheet shows. */
interface Draft<Input> {
  price: Yuan
  inputFor: (paymentChannel: number) => Input
}

interface Options<Input> extends OrderOnceOptions<Input> {
  /** `ordered` is the input of the order that exists, here and below. */
  draft: (ordered?: Input) => Draft<Input>
  /** What was due for an order when it was placed. */
  priceOf: (input: Input) => Yuan
  /** The server that takes the money. */
  way: (ordered?: Input) => PayWay
  orderType?: Bill['orderType']
  /**
   * Shows the result. Called again after a reload, until the page has closed or has called `forget`. Until then nothing
   * more can be ordered.
   */
  onResult: (result: PaySheetResult) => unknown
  /** The order was paid on another page. Default: the page is ready for the next order. */
  onPaidElsewhere?: () => unknown
  /** The server has refused to place the order. */
  onNotPlaced?: () => unknown
  /** The order can no longer be paid, and has been forgotten. Default: the sheet closes, and a toast says so. */
  onClosed?: () => unknown
  onFailed?: Bill['onFailed']
  /** The server refuses to take money for the order, whose state has been read since. */
  onRefused?: (state: PayState | undefined, refusal: ApiEnvelope) => unknown
  /** Cancels an order that is given up, where its server would keep it for the buyer. */
  cancel?: (ordernum: string) => Promise<unknown>
}

/**
 * Owns the order of a page until it is paid or given up: it is placed once, paid once, and followed when the buyer comes
 * back, since it may have been paid or cancelled elsewhere.
 *
 *   const order = useOrderPayment({ send: api.createOrder, draft, priceOf, way, onResult })
 *   <button @click="order.open()">{{ order.input ? '继续支付' : '立即购买' }}</button>
 *   <pay-sheet :payment="order.payment" />
 */
export function useOrderPayment<Input>(options: Options<Input>) {
  const { about, draft, priceOf, way } = options
  const services = useApp()
  const order = useOrderOnce(options)
  const started = useStartedPayments()
  const payment = usePayment(report, started)
  /** The result of a payment, until the buyer has seen it. */
  const unseen = usePageState<PaySheetResult>(`paid ${about ?? ''}`)

  function report(result: PaySheetResult) {
    if (result.type === 2) {
      unseen.value = result
      // The next page must not find a paid order.
      if (about) order.forget()
    }
    return options.onResult(result)
  }

  const isPending = () => order.ordernum !== undefined && payment.isPendingFor(order.ordernum)

  function forget() {
    if (order.ordernum && isPending()) started.forget(order.ordernum)
    unseen.value = undefined
    order.forget()
  }

  async function place(input: Input) {
    try {
      return await order.place(input)
    } finally {
      if (order.input === undefined) void options.onNotPlaced?.()
    }
  }

  /** Opens the pay sheet, unless the last order is paid and the page is about to show that. */
  function open() {
    if (unseen.value) return undefined
    void follow()
    return openSheet()
  }

  /** An order that exists is paid as it was placed, whatever the page shows by now. */
  function openSheet() {
    const { input, ordernum } = order
    const { price, inputFor } = draft(input)
    return payment.open({
      price: input === undefined ? price : priceOf(input),
      orderType: options.orderType,
      way: way(input),
      ordernum,
      place: (channel) => place(order.input ?? inputFor(channel)),
      async onRefused(refusal) {
        const state = await follow()
        options.onRefused?.(state, refusal)
      },
      onFailed: options.onFailed,
    })
  }

  let following: Promise<PayState | undefined> | undefined
  /**
   * Reads what has become of the order, and acts on it. Resolves to nothing when there is no order, or no response.
   */
  const follow = () => (following ??= responseOf(readState()).finally(() => (following = undefined)))

  async function readState() {
    const { input, ordernum } = order
    if (input === undefined || !ordernum) return undefined
    const state = await stateOf(ordernum, input)
    // A payment that was started meanwhile reports its own result.
    if (payment.busy || unseen.value || order.ordernum !== ordernum) return undefined
    if (state === 'paid') settle(ordernum, priceOf(input))
    else if (state === 'closed') close()
    else if (state !== 'unpaid') options.onFailed?.(state.failed)
    return state
  }

  async function stateOf(ordernum: string, input: Input): Promise<PayState> {
    try {
      return await way(input)(services).state(ordernum)
    } catch (error) {
      // A refusal says nothing about the order, unless the sign-in has ended: then the question is still open.
      if (error instanceof ReportedError && error.reply && !isLoginExpired(error.reply.code)) return 'unpaid'
      throw error
    }
  }

  /** Reports a paid order to the buyer, unless it was paid elsewhere and they are not about to pay it again. */
  function settle(ordernum: string, price: Yuan) {
    const own = started.of(ordernum)
    const isNews = own !== undefined || payment.show
    payment.close()
    if (!isNews) return options.onPaidElsewhere ? options.onPaidElsewhere() : forget()
    started.forget(ordernum)
    return report({ type: 2, payt: own?.payt, price, ordernum })
  }

  function close() {
    forget()
    if (options.onClosed) return options.onClosed()
    payment.close()
    return toast('订单已取消，可重新下单')
  }

  /** After a reload: goes on with a payment whose result was pending. */
  async function resume() {
    if (!isPending()) return
    void openSheet()
    await payment.ask()
    if (payment.show) await follow()
  }

  /**
   * Gives the order up, so that another can be placed. While its payment is pending, the buyer has to confirm that they
   * have not paid (`isUnpaid`: they have); otherwise the order stays.
   */
  async function giveUp({ isUnpaid = false } = {}) {
    await payment.ended()
    const { input } = order
    if (input === undefined) return
    if (isPending()) {
      if ((await follow()) !== 'unpaid') return
      if (!isUnpaid && !(await confirmUnpaid(priceOf(input)))) return
    }
    if (!options.cancel) return forget()
    const { ordernum } = await order.place(input)
    await options.cancel(ordernum)
    await follow()
  }

  onMounted(() => {
    if (unseen.value) options.onResult(unseen.value)
    else if (!about) void resume()
  })
  onShow(() => {
    if (!about && !payment.show) void follow()
  })

  return {
    /** What was ordered: none of it can change any more. */
    get input() {
      return order.input
    },
    get ordernum() {
      return order.ordernum
    },
    /** Whether a payment was started and its result is not known yet. */
    get isPending() {
      return isPending()
    },
    /** Whether the order is paid, and the page is about to show that. */
    get isPaid() {
      return unseen.value !== undefined
    },
    attempt: order.attempt,
    payment,
    place,
    open,
    follow,
    resume,
    giveUp,
    /** Makes room for the next order. */
    forget,
  }
}
