import { shallowRef } from 'vue'
import { onShow, toast, wait } from '@/kit'
import { day } from '@/common/dates'
import { ReportedError } from '@/common/reply'
import { getStored, setStored } from '@/common/stored'
import type { PayState, PaymentProvider } from './paymentProviders'
import { submitStoredReceipt } from './receipts'

export interface StartedPayment {
  /** The channel code, and the code to report the payment under. */
  code: number
  payt: number
  /** The payment's id, if its ticket had one. */
  payment?: string
}

declare module '@/common/stored' {
  interface Stored {
    /** Payments without a known result, by order number, with their start time. */
    payments: Record<string, (StartedPayment & { since: number }) | undefined>
  }
}

/** In ms. By then every bank has reported the result of a payment. */
export const maxPaymentTime = day
const readStored = () => {
  const payments = Object.entries(getStored('payments') || {})
  return Object.fromEntries(
    payments.filter(([, payment]) => payment && Date.now() - payment.since < maxPaymentTime),
  )
}

/** Called by providers when a server does not say whether an order is paid. */
export function throwUnknownState(): never {
  const message = '暂时查不到订单的支付结果，请稍后再试'
  throw new ReportedError(message, { success: false, code: '', message })
}

/** Whether a payment of the order was started on this phone and its result is not known yet. */
export const isPaymentStarted = (ordernum: string) => readStored()[ordernum] !== undefined

/**
 * Payments that were started on any page and whose result is not known yet. They are stored, because the phone may end
 * the app while the user pays in another one.
 */
export function useStartedPayments() {
  const started = shallowRef(readStored())
  const update = () => void (started.value = readStored())
  onShow(update)
  const get = (ordernum: string): StartedPayment | undefined => started.value[ordernum]
  function save(ordernum: string, payment: StartedPayment | undefined) {
    setStored('payments', { ...readStored(), [ordernum]: payment && { ...payment, since: Date.now() } })
    update()
  }
  const forget = (ordernum: string) => save(ordernum, undefined)

  /**
   * Queries the server for the state of an order. Partners report payments with a delay, so several `attempts` make
   * sense after a payment. Throws while a payment may be pending and the server does not report its state. `hasEnded`:
   * the phone has reported that the payment was cancelled or has failed.
   */
  async function findState(
    provider: ReturnType<PaymentProvider>,
    ordernum: string,
    {
      attempts = 1,
      hasEnded = false,
      payment,
    }: { attempts?: number; hasEnded?: boolean; payment?: string } = {},
  ): Promise<PayState> {
    // Another tab may have started a payment since the page was shown.
    update()
    const startedPayment = payment ?? get(ordernum)?.payment
    const { sendReceipt } = provider
    if (sendReceipt && (await submitStoredReceipt(sendReceipt, ordernum))) return 'paid'
    for (let attempt = 1; ; attempt++) {
      try {
        const state = await provider.readState(ordernum, startedPayment)
        if (state === 'paid') return state
        if (state !== 'unpaid') {
          forget(ordernum)
          return state
        }
      } catch (error) {
        if (!(error instanceof ReportedError)) throw error
        const { reply } = error
        if (!reply) throw error
        const mayBePending = !hasEnded && get(ordernum) !== undefined
        if (mayBePending && attempt >= attempts) {
          void toast(reply.message)
          throw error
        }
      }
      if (attempt >= attempts) return 'unpaid'
      await wait(1500)
    }
  }

  return { get, save, forget, findState }
}
