import { ref } from 'vue'
import { day } from './dates'
import { getStored, setStored } from './stored'

export interface StartedPayment {
  /** The channel code, and the code to report the payment under. */
  code: number
  payt: number
  /** The payment's id, if its ticket had one. */
  payment?: string
  /** When it was started, by the phone's clock. */
  since: number
  /**
   * Set once the phone or the server has reported a success: whether the buyer knows it. The server may learn minutes
   * later than the phone, and until then its records say that the order is unpaid.
   */
  success?: 'unseen' | 'seen'
  /** Whether the server has listed the order as paid. */
  isConfirmed?: boolean
  /** What else the order is known by: see `PaymentProvider`. */
  alias?: string
}

declare module '@/common/stored' {
  interface Stored {
    /** The last payment of each order, by order number. */
    payments: Record<string, StartedPayment | undefined>
  }
}

/** In ms. By then every server knows the result of a payment. */
export const maxPaymentTime = day

/** Lets pages show a payment at once that was started or has succeeded on another page. */
const changes = ref(0)
export const refreshPayments = () => void changes.value++

function readPayments() {
  void changes.value
  return Object.entries(getStored('payments') || {}).filter(
    (entry): entry is [string, StartedPayment] =>
      entry[1] !== undefined && Date.now() - entry[1].since < maxPaymentTime,
  )
}

/** The last payment of an order that was started on this phone. */
export const startedPaymentOf = (ordernum: string): StartedPayment | undefined =>
  Object.fromEntries(readPayments())[ordernum]

export function savePayment(ordernum: string, payment: StartedPayment | undefined) {
  setStored('payments', { ...Object.fromEntries(readPayments()), [ordernum]: payment })
  refreshPayments()
}

/** Whether a payment of the order was started on this phone and its result is not known yet. */
export function isPaymentPending(ordernum: string) {
  const payment = startedPaymentOf(ordernum)
  return payment !== undefined && !payment.success
}

/** Whether a payment of the order was started on this phone and the buyer has not seen its result yet. */
export function isResultExpected(ordernum: string) {
  const payment = startedPaymentOf(ordernum)
  return payment !== undefined && payment.success !== 'seen'
}

/** Remembers that the started payment of an order has succeeded. */
export function notePaid(
  ordernum: string,
  success: StartedPayment['success'],
  alias = startedPaymentOf(ordernum)?.alias,
) {
  const payment = startedPaymentOf(ordernum)
  if (payment) savePayment(ordernum, { ...payment, success, alias })
}

/** Remembers that the server lists an order as paid. */
export function noteConfirmed(ordernum: string) {
  const payment = startedPaymentOf(ordernum)
  if (payment && !payment.isConfirmed) savePayment(ordernum, { ...payment, isConfirmed: true })
}

/** The aliases of orders that were paid on this phone, and that the server has not listed as paid yet. */
export const arrivingPayments = () =>
  readPayments().flatMap(([, { success, alias, isConfirmed }]) =>
    success && alias && !isConfirmed ? alias : [],
  )

/**
 * Whether an order was paid on this phone, by its number or its `alias`. It can neither be paid again nor cancelled,
 * whatever the server says.
 */
export const isPaidHere = (name: string | undefined) =>
  readPayments().some(
    ([ordernum, { success, alias }]) => success && name && (ordernum === name || alias === name),
  )
