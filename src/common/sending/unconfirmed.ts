import { newIdempotencyKey } from '@/kit'
import { fingerprintOf } from '../fingerprint'
import { serverNow } from '../serverClock'
import { currentUser } from '../signIn/user'
import { getStored, setStored } from '../stored'

/** A request that was sent and whose outcome the user does not know yet. */
export interface UnconfirmedRequest<Trace = unknown> {
  idempotencyKey: string
  /** Identifies the input without revealing it. */
  fingerprint: string
  /** What the result can be recognised by in the server's records. Undefined when no records show it. */
  trace: Trace
  /** When the request was first sent. */
  since: number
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

/** In ms. By then, a request has ended with or without a response. */
const maxDuration = 60_000
/** In ms. Servers list new records with a delay. */
export const recordingDelay = 10_000

/** In ms. Without records, the same input counts as a retry for this long. */
const keyLifetime = 600_000

const userId = () => currentUser()?.userId ?? ''
const isCurrent = ({ trace, since }: UnconfirmedRequest) =>
  trace !== undefined || serverNow() - since < keyLifetime
const readAll = () =>
  Object.fromEntries(
    Object.entries((getStored('unconfirmed') || {})[userId()] ?? {}).filter(([, request]) =>
      isCurrent(request),
    ),
  )
const writeAll = (requests: Record<string, UnconfirmedRequest>) =>
  setStored('unconfirmed', { ...(getStored('unconfirmed') || {}), [userId()]: requests })

/** The user's unconfirmed request of a kind, if there is one. */
export const unconfirmedOf = <Trace>(kind: string) => readAll()[kind] as UnconfirmedRequest<Trace> | undefined

export const newRequest = <Trace>(identity: unknown, trace: Trace): UnconfirmedRequest<Trace> => ({
  idempotencyKey: newIdempotencyKey(),
  fingerprint: fingerprintOf(identity),
  trace,
  since: serverNow(),
  settledAt: 0,
})

/** Stores a request that is about to be sent. */
export const saveBeforeSending = (kind: string, request: UnconfirmedRequest) =>
  writeAll({
    ...readAll(),
    [kind]: { ...request, settledAt: serverNow() + maxDuration + recordingDelay },
  })

/** Stores a request that has ended without a clear outcome. */
export const saveWithoutOutcome = (kind: string, request: UnconfirmedRequest) =>
  writeAll({ ...readAll(), [kind]: { ...request, settledAt: serverNow() + recordingDelay } })

/** Stores a request that the server has carried out, until the user has seen its result. */
export const saveUnseen = (kind: string, request: UnconfirmedRequest, data: unknown) =>
  writeAll({ ...readAll(), [kind]: { ...request, done: { data } } })

/** Removes a request whose outcome the user knows. */
export function forgetRequest(kind: string, { since }: UnconfirmedRequest) {
  const { [kind]: stored, ...others } = readAll()
  if (stored?.since === since) writeAll(others)
}
