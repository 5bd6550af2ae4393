import { NoReply, request, type HttpReply, type RequestOptions } from '@/kit'
import { readEnvelope, type ApiEnvelope } from '../reply'

interface ServerRequest extends RequestOptions {
  /** Names what the request creates: sent again with the same key, it finds that instead of creating another. */
  idempotencyKey?: string
  /** The codes by which the server agrees, where its replies have no `success`. */
  successCodes?: readonly unknown[]
}

/** Asks one of the business's servers. A reply that is no answer of its own fails like a lost one. */
export async function callServer<Data>({
  idempotencyKey,
  successCodes: agreeing,
  headers,
  ...options
}: ServerRequest): Promise<HttpReply<ApiEnvelope<Data>>> {
  const reply = await request({
    ...options,
    headers: { ...headers, ...(idempotencyKey && { 'Idempotency-Key': idempotencyKey }) },
  })
  const envelope = readEnvelope<Data>(reply, agreeing)
  // A server that broke while it created something may have created it.
  const isInDoubt = idempotencyKey && !envelope?.success && reply.statusCode >= 500
  if (!envelope || isInDoubt)
    throw new NoReply(`HTTP ${reply.statusCode} without an answer from ${options.url}`)
  return { ...reply, data: envelope }
}
