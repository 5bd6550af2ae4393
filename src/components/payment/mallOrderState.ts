import { wait } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { paymentApi } from '@/common/api/payment'
import { dataOf, responseOf } from '@/common/reply'
import type { Services } from '@/common/services'
import { getStored, setStored } from '@/common/stored'
import { orderRecords, type OrderRecordKind } from './orderRecords'
import { throwUnknownState } from './useStartedPayments'
import type { PayState } from './paymentProviders'

declare module '@/common/stored' {
  interface Stored {
    /** Unpaid orders by number for payment: the id of the order's record, and when it was first read. */
    orderIds: Record<string, { id: string; at: number }>
  }
}

export interface MallOrder {
  kind: OrderRecordKind
  /** Id of the order's record, from pages that have loaded it. Otherwise it is found by the number for payment. */
  recordId?: string
  /** The order was placed in a live room. The mall can be asked for the payments of such orders alone. */
  isInRoom?: boolean
}

/** In ms. After this time all servers of the mall know a new order. */
const creationTime = 10_000
/** Maximum number of remembered records. */
const capacity = 50

function rememberRecord(ordernum: string, id: string) {
  const others = Object.entries(getStored('orderIds') || {}).slice(1 - capacity)
  setStored('orderIds', Object.fromEntries([...others, [ordernum, { id, at: Date.now() }]]))
}

/**
 * Reads the payment state from the order's record. New orders appear there late, so a missing record means `closed`
 * only when the record was read before, at least `creationTime` ago, and is still missing a moment later.
 */
async function recordedState(
  services: Services,
  ordernum: string,
  { kind, recordId }: MallOrder,
): Promise<PayState> {
  const { read, find } = orderRecords(services)[kind]
  const knownRecord = recordId ? { id: recordId, at: 0 } : (getStored('orderIds') || {})[ordernum]
  const id = knownRecord?.id ?? (await find?.(ordernum))
  let state = id && (await read(id))
  if (id && !state && knownRecord && Date.now() - knownRecord.at >= creationTime) {
    await wait(2000)
    state = (await read(id)) ?? 'closed'
  }
  if (id && state && state !== 'unknown') {
    if (!knownRecord && state === 'unpaid') rememberRecord(ordernum, id)
    return state
  }
  return throwUnknownState()
}

/**
 * Returns the payment state of an order of the mall. Throws `ReportedError` unless a server states it: a missing record
 * or a refusal says nothing about the payment.
 */
export async function mallOrderState(
  services: Services,
  ordernum: string,
  order: MallOrder,
): Promise<PayState> {
  const recorded = recordedState(services, ordernum, order)
  const state = await responseOf(recorded)
  if (state === 'paid' || state === 'closed' || !order.isInRoom) return recorded
  const { queryUnionPayOrderState } = bindApi(paymentApi, services)
  const isPaid = Number(await dataOf(queryUnionPayOrderState({ orderId: ordernum }))) === 1
  return isPaid ? 'paid' : recorded
}
