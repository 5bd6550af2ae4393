import { wait } from '@/kit'
import { withTimeout } from '@/common/additionalRequests'
import { isLoginExpired, ReportedError } from '@/common/reply'
import { isPaidHere, savePayment, startedPaymentOf } from '@/common/storedPayments'
import type { PaymentProvider } from './paymentProviders'
import { isSettled, type PayState } from './payStates'
import { submitStoredReceipt } from './receipts'

/** What the phone has reported as paid counts as paid until the server knows the result. */
const orPaidHere = (state: PayState | undefined, ordernum: string) =>
  !isSettled(state) && isPaidHere(ordernum) ? 'paid' : state

/** Reads the state of an order. Resolves to undefined without a response. */
export async function readOrderState(
  { readState }: ReturnType<PaymentProvider>,
  ordernum: string,
  payment?: string,
): Promise<PayState | undefined> {
  try {
    return orPaidHere(await readState(ordernum, payment), ordernum)
  } catch (error) {
    if (!(error instanceof ReportedError)) throw error
    // After an expired sign-in, the state is read again once the buyer has signed in.
    const state = error.reply && !isLoginExpired(error.reply.code) ? 'unknown' : undefined
    return orPaidHere(state, ordernum)
  }
}

interface Query {
  /** Partners report payments with a delay, so several attempts make sense after a payment. */
  attempts?: number
  /** The id of the payment. Default: the last one that was started on this phone. */
  payment?: string
  limit?: Promise<undefined>
}

/** Queries the server for the state of an order. Resolves to undefined when it takes too long. */
export async function findState(
  provider: ReturnType<PaymentProvider>,
  ordernum: string,
  { attempts = 1, payment = startedPaymentOf(ordernum)?.payment, limit }: Query = {},
) {
  async function query(): Promise<PayState | undefined> {
    const { sendReceipt } = provider
    if (sendReceipt && (await submitStoredReceipt(sendReceipt, ordernum))) return 'paid'
    for (let attempt = 1; ; attempt++) {
      const state = await readOrderState(provider, ordernum, payment)
      if (state === 'closed' || typeof state === 'object') savePayment(ordernum, undefined)
      if (attempt >= attempts || isSettled(state)) return state
      await wait(1500)
    }
  }
  return orPaidHere(await withTimeout(query(), limit), ordernum)
}
