import { resultOf, type ApiResponse } from '@/common/reply'

/**
 * Returns a function that sends a request. It resolves to undefined when a later request has been sent in the meantime.
 * When `state` has changed since the request, the response may be older than the change: the request is sent again.
 *
 *   const latest = latestResult(() => order.value)
 *   const result = await latest(() => api.queryOrder({ id }))
 */
export function latestResult(state: () => unknown) {
  let run = 0
  return async <Data>(send: () => ApiResponse<Data>) => {
    const thisRun = ++run
    for (;;) {
      const before = state()
      const result = await resultOf(send())
      if (thisRun !== run) return undefined
      if (!result.reply || state() === before) return result
    }
  }
}
