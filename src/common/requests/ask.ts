import { NoReply, request, type HttpReply, type RequestOptions } from '@/kit'
import { readEnvelope, type ApiEnvelope } from '../reply'

interface Question extends RequestOptions {
  /** Names what the request creates: sent again with the same key, it finds that instead of creating another. */
  onceKey?: string
  /** The codes by which the server agrees, where its replies have no `success`. */
  agreeing?: readonly unknown[]
}

/** Asks one of the business's servers. A reply that is no answer of its own fails like a lost one. */
export async function ask<Data>({
  onceKey,
  agreeing,
  headers,
  ...options
}: Question): Promise<HttpReply<ApiEnvelope<Data>>> {
  const reply = await request({
    ...options,
    headers: { ...headers, ...(onceKey && { 'Idempotency-Key': onceKey }) },
  })
  const envelope = readEnvelope<Data>(reply, agreeing)
  // A server that broke while it created something may have created it.
  const isInDoubt = onceKey && !envelope?.success && reply.statusCode >= 500
  if (!envelope || isInDoubt)
    throw new NoReply(`HTTP ${reply.statusCode} without an answer from ${options.url}`)
  return { ...reply, data: envelope }
}
