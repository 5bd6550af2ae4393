import { shallowRef } from 'vue'
import { onShow, wait } from '@/kit'
import { day } from '@/common/dates'
import { isLoginExpired, ReportedError } from '@/common/reply'
import { getStored, setStored } from '@/common/stored'
import { isSettled, type PayState, type PaymentProvider } from './paymentProviders'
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

/** Reads the state of an order. Resolves to undefined without a response. */
export async function readOrderState(
  { readState }: ReturnType<PaymentProvider>,
  ordernum: string,
  payment?: string,
): Promise<PayState | undefined> {
  try {
    return await readState(ordernum, payment)
  } catch (error) {
    if (!(error instanceof ReportedError)) throw error
    // After an expired sign-in, the state is read again once the buyer has signed in.
    return error.reply && !isLoginExpired(error.reply.code) ? 'unknown' : undefined
  }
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
   * sense after a payment.
   */
  async function findState(
    provider: ReturnType<PaymentProvider>,
    ordernum: string,
    { attempts = 1, payment }: { attempts?: number; payment?: string } = {},
  ): Promise<PayState | undefined> {
    // Another tab may have started a payment since the page was shown.
    update()
    const startedPayment = payment ?? get(ordernum)?.payment
    const { sendReceipt } = provider
    if (sendReceipt && (await submitStoredReceipt(sendReceipt, ordernum))) return 'paid'
    for (let attempt = 1; ; attempt++) {
      const state = await readOrderState(provider, ordernum, startedPayment)
      if (state === 'closed' || typeof state === 'object') forget(ordernum)
      if (attempt >= attempts || isSettled(state)) return state
      await wait(1500)
    }
  }

  return { get, save, forget, findState }
}
