import type { MiddlewareHandler } from 'hono'
import type { NetworkState } from './records/world'
import type { Call, Environment } from './servers'

/** Simulated network conditions. Some let the request reach the server first, so that its work is done. */
const spoil: Record<Exclude<NetworkState, 'fine'>, { arrives: boolean; answer: (c: Call) => Response }> = {
  gone: { arrives: false, answer: cutOff },
  /** A hotel's network that redirects to its sign-in page. */
  hotel: {
    arrives: false,
    answer: (c: Call) => c.html('<!doctype html><title>酒店无线网络</title><h1>欢迎入住，请先登录</h1>'),
  },
  losesAnswers: { arrives: true, answer: cutOff },
  /** A server error after the work has been done. */
  breaks: {
    arrives: true,
    answer: (c: Call) => c.json({ status: 500, error: 'Internal Server Error' }, 500),
  },
  empty: { arrives: true, answer: (c: Call) => c.body(null, 200) },
}

export const network: MiddlewareHandler<Environment> = async (c, next) => {
  const { delay, network } = c.var.world.conditions
  if (delay) await new Promise((done) => setTimeout(done, delay))
  if (network === 'fine') return next()
  const { arrives, answer } = spoil[network]
  if (arrives) await next()
  c.res = answer(c)
  return undefined
}

function cutOff(c: Call) {
  c.env?.outgoing?.destroy()
  return new Response(null, { status: 502, headers: { 'x-network': 'lost' } })
}
