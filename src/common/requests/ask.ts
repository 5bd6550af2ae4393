import { NoReply, request, type HttpReply, type RequestOptions } from '@/kit'
import { readEnvelope, type ApiEnvelope } from '../reply'

/** Asks one of the business's servers. A reply that is no answer of its own fails like a lost one. */
export async function ask<Data>(
  options: RequestOptions,
  agreeing?: readonly unknown[],
): Promise<HttpReply<ApiEnvelope<Data>>> {
  const reply = await request(options)
  const envelope = readEnvelope<Data>(reply, agreeing)
  if (!envelope) throw new NoReply(`HTTP ${reply.statusCode} without an answer from ${options.url}`)
  return { ...reply, data: envelope }
}
