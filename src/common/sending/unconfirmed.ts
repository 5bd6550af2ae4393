import { newIdempotencyKey, readSessionState, writeSessionState } from '@/kit'
import { day } from '../dates'
import { fingerprintOf } from '../fingerprint'
import { serverClock, serverNow } from '../serverClock'
import { currentUser } from '../signIn/user'
import { getStored, setStored } from '../stored'

/** A request that was sent and whose outcome the user does not know yet. */
export interface UnconfirmedRequest<Trace = unknown> {
  /** Another user may have signed in before the response arrives. */
  userId: string
  kind: string
  idempotencyKey: string
  /** Identifies the input without revealing it. */
  fingerprint: string
  /** What the result can be recognised by in the server's records, and what questions to the user mention. */
  trace: Trace
  /** Whether the server's records show the result. */
  isRecorded: boolean
  /** When the request was first sent, by the servers' clock and by the phone's. */
  sentAt: number
  phoneTime: number
  /** From this time on, the server's records show the result, if there is one. */
  settledAt: number
  /**
   * The server has refused the request without a reason, or the phone was offline. Nearly always nothing has happened,
   * so the user is not told that the outcome is unknown.
   */
  hasFailed?: boolean
  /** Set when the server has responded, but the user may not have seen the result. */
  done?: { data: unknown }
  /** Numbers of the orders that the user has seen since. One of them can be the result. */
  seenOrders?: string[]
}

declare module '../stored' {
  interface Stored {
    /** Requests without a known outcome, by user id. Oldest first. */
    unconfirmed: Record<string, UnconfirmedRequest[] | undefined>
  }
}

/** In ms. Lists show new records with a delay. */
export const listDelay = 10_000

/** In ms. A server may finish a request up to a minute after it was sent, even when the connection has broken at once. */
export const settlingTime = 60_000 + listDelay

/** In ms. How long requests without records, and those that have probably failed, are remembered. */
const shortMemory = 1_800_000
/** In ms. Later, the user has long seen the result, and the same request is a new one. */
const longMemory = 7 * day

const isCurrent = ({ isRecorded, hasFailed, sentAt }: UnconfirmedRequest) =>
  serverNow() - sentAt < (isRecorded && !hasFailed ? longMemory : shortMemory)
const readAll = (userId: string) => ((getStored('unconfirmed') || {})[userId] ?? []).filter(isCurrent)
const writeAll = (userId: string, requests: UnconfirmedRequest[]) =>
  setStored('unconfirmed', { ...(getStored('unconfirmed') || {}), [userId]: requests })

const userId = () => currentUser()?.userId ?? ''

/** The user's unconfirmed requests of a kind. Oldest first. */
export const unconfirmedOf = <Trace>(kind: string) =>
  readAll(userId()).filter((request) => request.kind === kind) as UnconfirmedRequest<Trace>[]

export const newRequest = <Trace>(
  kind: string,
  identity: unknown,
  trace: Trace,
  isRecorded: boolean,
): UnconfirmedRequest<Trace> => ({
  userId: userId(),
  kind,
  idempotencyKey: newIdempotencyKey(),
  fingerprint: fingerprintOf(identity),
  trace,
  isRecorded,
  sentAt: serverNow(),
  phoneTime: Date.now(),
  settledAt: serverNow() + settlingTime,
})

const isSame = (a: UnconfirmedRequest, b: UnconfirmedRequest) =>
  a.kind === b.kind && a.fingerprint === b.fingerprint

/** Adds a request, or replaces the one with the same input. */
export const saveRequest = (request: UnconfirmedRequest) =>
  writeAll(request.userId, [...readAll(request.userId).filter((each) => !isSame(each, request)), request])

/** Removes a request whose outcome the user knows, unless it was sent again in the meantime. */
export const forgetRequest = (request: UnconfirmedRequest) =>
  writeAll(
    request.userId,
    readAll(request.userId).filter(
      (each) =>
        !isSame(each, request) ||
        each.phoneTime !== request.phoneTime ||
        each.settledAt !== request.settledAt,
    ),
  )

/**
 * Earliest and latest time at which a request can have been sent, by the servers' clock. They differ when the phone's
 * clock was corrected since.
 */
export function sendingPeriod({ sentAt, phoneTime }: UnconfirmedRequest) {
  const corrected = phoneTime + serverClock.offset
  return [Math.min(sentAt, corrected), Math.max(sentAt, corrected)] as const
}

/** A request that has succeeded, by which its record is recognised. */
export interface KnownSuccess extends Pick<UnconfirmedRequest, 'idempotencyKey' | 'sentAt'> {
  trace: string
  /** When the app knew of the success. */
  knownAt: number
  /** The number of a placed order. */
  ordernum?: string
}
/** Number of successes remembered for each kind. */
const capacity = 50
const successesKey = (kind: string) => `successes ${userId()} ${kind}`
const readSuccesses = (kind: string) => (readSessionState(successesKey(kind)) ?? []) as KnownSuccess[]

const ordernumIn = (data: unknown) => {
  const number = (data as { order_num?: unknown } | null | undefined)?.order_num
  return number === undefined ? undefined : String(number)
}

/** Remembers a success, so that its record is not taken for the result of another request. */
export function noteSuccess({ kind, trace, idempotencyKey, sentAt }: UnconfirmedRequest, data: unknown) {
  const others = readSuccesses(kind).filter((success) => success.idempotencyKey !== idempotencyKey)
  const success: KnownSuccess = {
    trace: JSON.stringify(trace),
    idempotencyKey,
    sentAt,
    knownAt: serverNow(),
    ordernum: ordernumIn(data),
  }
  writeSessionState(successesKey(kind), [...others, success].slice(-capacity))
}

/** Other requests of the same kind that have succeeded. */
export const otherSuccesses = ({ kind, idempotencyKey }: UnconfirmedRequest) =>
  readSuccesses(kind).filter((success) => success.idempotencyKey !== idempotencyKey)

/**
 * Called when the user has paid or opened an order. If it is the result of an earlier request, ordering the same again is
 * a new order.
 */
export function noteSeenOrder(ordernum: string | undefined) {
  const requests = readAll(userId())
  if (!ordernum || !requests.length) return
  const isDone = ({ done }: UnconfirmedRequest) => done && ordernumIn(done.data) === ordernum
  const others = requests.filter((request) => !isDone(request))
  writeAll(
    userId(),
    others.map((request) => ({ ...request, seenOrders: [...(request.seenOrders ?? []), ordernum] })),
  )
}
export const isSeenOrder = ({ seenOrders = [] }: UnconfirmedRequest, data: unknown) =>
  seenOrders.includes(ordernumIn(data) ?? '')

/** In ms. By then the buyer has read the result of an order. */
const readingTime = 3000

/** The phone may end the app before the buyer has read a result. Then the next order of the same goods finds this one. */
export const noteSeenOrderOnceRead = (ordernum: string) =>
  void setTimeout(noteSeenOrder, readingTime, ordernum)
