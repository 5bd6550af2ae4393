import { request, type HttpReply, type RequestOptions } from '@/kit'
import { readEnvelope, type ApiEnvelope } from '../reply'

/** Asks one of the business's servers: whatever came back can be read as an envelope. */
export async function ask<Data>(options: RequestOptions): Promise<HttpReply<ApiEnvelope<Data>>> {
  const reply = await request(options)
  return { ...reply, data: readEnvelope<Data>(reply.data) }
}
