import { NoReply, request, type HttpReply, type RequestOptions } from '@/kit'
import { isLoginExpired, readEnvelope, type ApiEnvelope, type EnvelopeOptions } from '../reply'
import { followServer } from '../serverClock'
import { reloadIfUserChanged, ownerId } from '../signIn/tabs'

/** Options for requests to all servers. */
export interface CallOptions extends Pick<EnvelopeOptions, 'msgFirst' | 'bareData'> {
  contentType?: string
  /** Covers the page until the response. */
  showLoading?: boolean
  /**
   * Shows no message when the request fails, because the page does, or because the request runs in the background.
   * After the sign-in has ended, the next request that is not quiet opens the login page.
   */
  quiet?: boolean
  /** Idempotency key of a request that creates something: a retry with the same key returns the first result. */
  idempotencyKey?: string
}

interface ServerRequest extends RequestOptions, EnvelopeOptions, Pick<CallOptions, 'idempotencyKey'> {
  /** Reads the user's current token for the server from the storage. */
  readToken?: () => string | undefined
}

/** What requests return while the app starts again for another user. */
const never = new Promise<never>(() => {})

/**
 * Sends a request to one of the mall's servers. Throws `NoReply` when the response does not come from the server
 * itself.
 */
export async function callServer<Data>(serverRequest: ServerRequest): Promise<HttpReply<ApiEnvelope<Data>>> {
  if (reloadIfUserChanged()) return never
  const { idempotencyKey, headers, readToken, ...options } = serverRequest
  const user = ownerId()
  const token = readToken?.()
  const reply = await request({
    ...options,
    headers: {
      ...headers,
      ...(token !== undefined && { Authorization: token }),
      ...(idempotencyKey && { 'Idempotency-Key': idempotencyKey }),
    },
  })
  if (reloadIfUserChanged()) return never
  const envelope = readEnvelope<Data>(reply, options)
  // Responses to other requests may come from a cache.
  if (envelope && options.method === 'POST') followServer(reply.headers.date, reply.requestedAt)
  const newToken = readToken?.()
  // The user has signed in again since the request was sent, maybe in another tab.
  const isRenewed = newToken && newToken !== token && ownerId() === user
  if (isRenewed && envelope && isLoginExpired(envelope.code)) return callServer(serverRequest)
  // An overloaded server has not carried out the request. The empty code stands for a request that was never sent.
  if (idempotencyKey && reply.statusCode === 429) {
    const message = envelope?.message || '当前人数较多，请稍后再试'
    return { ...reply, data: { success: false, code: '', message } }
  }
  // A server that failed during a write may have completed it.
  const isInDoubt = idempotencyKey && !envelope?.success && reply.statusCode >= 500
  if (!envelope || isInDoubt)
    throw new NoReply(`HTTP ${reply.statusCode} without an answer from ${options.url}`)
  return { ...reply, data: envelope }
}
