import { shallowRef } from 'vue'
import { onShow, toast } from '@/kit'
import { ReportedError } from '@/common/reply'
import { getStored, setStored } from '@/common/stored'
import type { PayState, PayWay } from './payWays'
import { handInReceipt } from './receipts'

export interface StartedPayment {
  /** The channel, and the code under which the payment is reported. */
  code: number
  payt: number
  /** The payment's own number, where its ticket had one. */
  payment?: string
}

declare module '@/common/stored' {
  interface Stored {
    /** Payments without a known result, by order number, and when they were started. */
    payments: Record<string, (StartedPayment & { since: number }) | undefined>
  }
}

/** In ms. By then every bank has reported the result of a payment. */
const day = 86_400_000
const readStored = () => {
  const payments = Object.entries(getStored('payments') || {})
  return Object.fromEntries(payments.filter(([, payment]) => payment && Date.now() - payment.since < day))
}

export const seconds = (count: number) => new Promise<void>((done) => setTimeout(done, count * 1000))

/**
 * Payments that were started on any page and whose result is not known yet. They are stored, because phones end the app
 * while its user pays in another one.
 */
export function useStartedPayments() {
  const started = shallowRef(readStored())
  onShow(() => void (started.value = readStored()))
  const of = (ordernum: string): StartedPayment | undefined => started.value[ordernum]
  function note(ordernum: string, payment: StartedPayment | undefined) {
    setStored('payments', { ...readStored(), [ordernum]: payment && { ...payment, since: Date.now() } })
    started.value = readStored()
  }
  const forget = (ordernum: string) => note(ordernum, undefined)

  /**
   * Asks the server whether the money has come in. It may learn that from a partner a moment late, so several `looks` are
   * worthwhile after a payment. Fails while a payment may be under way and the server does not answer for it. `hasEnded`:
   * the phone has reported that the payment came to nothing.
   */
  async function findState(
    way: ReturnType<PayWay>,
    ordernum: string,
    { looks = 1, hasEnded = false, payment = of(ordernum)?.payment } = {},
  ): Promise<PayState> {
    const { takeReceipt } = way
    if (takeReceipt && (await handInReceipt(takeReceipt, ordernum))) return 'paid'
    for (let look = 1; ; look++) {
      try {
        const state = await way.state(ordernum, payment)
        if (state === 'paid') return state
        if (state !== 'unpaid') {
          forget(ordernum)
          return state
        }
      } catch (error) {
        if (!(error instanceof ReportedError)) throw error
        const { reply } = error
        if (!reply) throw error
        const mayBeUnderWay = !hasEnded && of(ordernum) !== undefined
        if (mayBeUnderWay && look >= looks) {
          void toast(reply.message)
          throw error
        }
      }
      if (look >= looks) return 'unpaid'
      await seconds(1.5)
    }
  }

  return { of, note, forget, findState }
}
