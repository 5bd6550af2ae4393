import { shallowRef } from 'vue'
import { onShow, toast } from '@/kit'
import { ReportedError } from '@/common/reply'
import { getStored, setStored } from '@/common/stored'
import type { PayState, PayWay } from './payWays'
import { handInReceipt } from './receipts'

interface Begun {
  /** The channel, and what it is reported as. */
  code: number
  payt: number
  /** The payment's own number, where its ticket had one. */
  payment?: string
}

declare module '@/common/stored' {
  interface Stored {
    /** Payments that have been begun, by the numbers of their orders, and when. */
    payments: Record<string, (Begun & { since: number }) | undefined>
  }
}

/** By then every bank has told how a payment has ended. */
const day = 86_400_000
const read = () => {
  const begun = Object.entries(getStored('payments') || {})
  return Object.fromEntries(begun.filter(([, payment]) => payment && Date.now() - payment.since < day))
}

export const moments = (count: number) => new Promise<void>((done) => setTimeout(done, count * 1000))

/**
 * The payments that have been begun, on any page, and that nobody knows the end of. They outlive the app: phones end it
 * while somebody pays in another one.
 */
export function useStartedPayments() {
  const begun = shallowRef(read())
  onShow(() => void (begun.value = read()))
  const of = (ordernum: string): Begun | undefined => begun.value[ordernum]
  function note(ordernum: string, payment: Begun | undefined) {
    setStored('payments', { ...read(), [ordernum]: payment && { ...payment, since: Date.now() } })
    begun.value = read()
  }
  const forget = (ordernum: string) => note(ordernum, undefined)

  /**
   * Whether the money has come in. A partner tells the server only after a moment, and that may not know an order which
   * has just been placed: only where money may be on its way nothing goes on without its answer. `hasEnded`: the phone
   * has told that the payment came to nothing.
   */
  async function findState(
    way: ReturnType<PayWay>,
    ordernum: string,
    { patience = 1, isNew = false, hasEnded = false, payment = of(ordernum)?.payment } = {},
  ): Promise<PayState> {
    const { takeReceipt } = way
    if (takeReceipt && (await handInReceipt(takeReceipt, ordernum))) return 'paid'
    for (let asked = 1; ; asked++) {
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
        const isUnsure = reply ? !hasEnded && of(ordernum) !== undefined : !isNew
        if (isUnsure && (!reply || asked >= patience)) {
          if (reply) void toast(reply.message)
          throw error
        }
      }
      if (asked >= patience) return 'unpaid'
      await moments(1.5)
    }
  }

  return { of, note, forget, findState }
}
