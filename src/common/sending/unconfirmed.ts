import { newIdempotencyKey, readSessionState, writeSessionState } from '@/kit'
import { fingerprintOf } from '../fingerprint'
import { serverNow } from '../serverClock'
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
  /** When the request was first sent. */
  since: number
  /** Records from before this time belong to earlier requests. */
  searchFrom: number
  /** From this time on, the server's records show the result, if there is one. */
  settledAt: number
  /** Set when the server has responded, but the user may not have seen the result. */
  done?: { data: unknown }
}

declare module '../stored' {
  interface Stored {
    /** Requests without a known outcome, by user id and kind. */
    unconfirmed: Record<string, Record<string, UnconfirmedRequest> | undefined>
  }
}

/**
 * In ms. A server may finish a request up to a minute after it was sent, even when the connection has broken at once,
 * and its lists show new records some seconds later.
 */
export const settlingTime = 70_000

/** In ms. Records have whole seconds, and the app follows the servers' clock only roughly. */
const inaccuracy = 5_000

/** In ms. Without records, the same input counts as a retry for this long. */
const keyLifetime = 600_000

const isCurrent = ({ isRecorded, since }: UnconfirmedRequest) =>
  isRecorded || serverNow() - since < keyLifetime
const readAll = (userId: string) =>
  Object.fromEntries(
    Object.entries((getStored('unconfirmed') || {})[userId] ?? {}).filter(([, request]) =>
      isCurrent(request),
    ),
  )
const writeAll = (userId: string, requests: Record<string, UnconfirmedRequest>) =>
  setStored('unconfirmed', { ...(getStored('unconfirmed') || {}), [userId]: requests })

const userId = () => currentUser()?.userId ?? ''

/** The user's unconfirmed request of a kind, if there is one. */
export const unconfirmedOf = <Trace>(kind: string) =>
  readAll(userId())[kind] as UnconfirmedRequest<Trace> | undefined

/** Remembers when a request succeeded, so that its record is not taken for the result of the next equal one. */
export const noteSuccess = ({ kind, trace }: UnconfirmedRequest) =>
  writeSessionState(`success ${kind}`, { trace: JSON.stringify(trace), at: serverNow() })
function lastSuccess(kind: string, trace: unknown) {
  const last = readSessionState(`success ${kind}`) as { trace?: string; at: number } | undefined
  return last && last.trace === JSON.stringify(trace) ? last.at : 0
}

export function newRequest<Trace>(
  kind: string,
  identity: unknown,
  trace: Trace,
  isRecorded: boolean,
): UnconfirmedRequest<Trace> {
  const now = serverNow()
  return {
    userId: userId(),
    kind,
    idempotencyKey: newIdempotencyKey(),
    fingerprint: fingerprintOf(identity),
    trace,
    isRecorded,
    since: now,
    searchFrom: Math.max(now - inaccuracy, lastSuccess(kind, trace) + 1),
    settledAt: now + settlingTime,
  }
}

export const saveRequest = (request: UnconfirmedRequest) =>
  writeAll(request.userId, { ...readAll(request.userId), [request.kind]: request })

/** Removes a request whose outcome the user knows. */
export function forgetRequest({ userId, kind, since }: UnconfirmedRequest) {
  const { [kind]: stored, ...others } = readAll(userId)
  if (stored?.since === since) writeAll(userId, others)
}
