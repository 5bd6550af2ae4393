import { wait } from '@/kit'
import { quietly } from '@/common/additionalRequests'
import { bindApi } from '@/common/api/endpoint'
import { paymentApi } from '@/common/api/payment'
import { dataOf, responseOf } from '@/common/reply'
import type { Services } from '@/common/services'
import { getStored, setStored } from '@/common/stored'
import { orderRecords, type OrderRecordKind, type RecordKey } from './orderRecords'
import type { PayState } from './payStates'

declare module '@/common/stored' {
  interface Stored {
    /** Records of unpaid orders by number for payment, and when each was first read. */
    orderIds: Record<string, { key: RecordKey; at: number }>
  }
}

export interface MallOrder {
  kind: OrderRecordKind
  /** From pages that have loaded the order's record. Otherwise it is found by the number for payment. */
  record?: RecordKey
  /**
   * Set for orders placed in a live room. Only for these does the mall have a separate request for the payment state.
   */
  isInRoom?: boolean
}

/** In ms. After this time all servers of the mall know a new order. */
const creationTime = 10_000
/** Maximum number of remembered records. */
const capacity = 50

function rememberRecord(ordernum: string, key: RecordKey) {
  const others = Object.entries(getStored('orderIds') || {}).slice(1 - capacity)
  setStored('orderIds', Object.fromEntries([...others, [ordernum, { key, at: Date.now() }]]))
}

/** The id of the order's record, if it has been looked up. */
export const recordIdOf = (ordernum: string) => (getStored('orderIds') || {})[ordernum]?.key.id

/** Reads the payment state from the order's record. Resolves to `unknown` when the record does not state it. */
async function recordedState(services: Services, ordernum: string, { kind, record }: MallOrder) {
  const { read, find } = orderRecords(services)[kind]
  const known = record ? { key: record, at: 0 } : (getStored('orderIds') || {})[ordernum]
  if (!known) {
    const listed = await find?.(ordernum)
    const state = listed && (listed.state ?? (await read(listed.key)))
    if (listed && state === 'unpaid') rememberRecord(ordernum, listed.key)
    return state ?? 'unknown'
  }
  const state = await read(known.key)
  if (state) return state
  // New orders may be missing from some servers. Later, an order whose record stays missing and that has left the list
  // was cancelled.
  if (Date.now() - known.at < creationTime) return 'unknown'
  await wait(2000)
  const laterState = await read(known.key)
  if (laterState) return laterState
  const listed = await find?.(ordernum)
  return listed ? (listed.state ?? 'unknown') : 'closed'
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
  if (order.isInRoom) {
    const state = await responseOf(recorded)
    if (state !== 'paid' && state !== 'closed') {
      const { queryUnionPayOrderState } = bindApi(paymentApi, services)
      if (Number(await dataOf(queryUnionPayOrderState({ orderId: ordernum }))) === 1) return 'paid'
    }
  }
  // Throws if the record could not be read.
  return recorded
}

const attempts = 3

/**
 * Returns the amount due of an order that has just been placed at the mall. New orders appear in the records with a
 * delay. Resolves to `undefined` when the amount remains unknown: payment services show it too.
 */
export async function mallOrderDue(services: Services, ordernum: string, kind: OrderRecordKind) {
  const { find } = orderRecords(quietly(services))[kind]
  if (!find) return undefined
  for (let attempt = 1; attempt <= attempts; attempt++) {
    const listed = await responseOf(find(ordernum))
    if (listed) rememberRecord(ordernum, listed.key)
    if (Number(listed?.due)) return listed!.due
    if (attempt < attempts) await wait(1000)
  }
  return undefined
}
