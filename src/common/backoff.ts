import { connection, wait } from '@/kit'

const maxDelay = 5_000
const longestPause = 30_000

/** Waits up to five seconds before a request that all phones would otherwise send at the same moment. */
export const randomDelay = () => wait(Math.random() * maxDelay)

/**
 * Returns a function that waits before a request is repeated. Each pause is about twice as long as the previous one,
 * with a random part, so that phones do not stay in step. If a server has sent the header `Retry-After` since the
 * previous pause, the next one is longer by that time. With `spread`, the first pause takes some seconds too.
 *
 *   const pause = createBackoff()
 *   while (!(await api.finishRoom({ no }))) await pause()
 */
export function createBackoff({ spread = false } = {}) {
  let next = spread ? maxDelay : 1_000
  let { retryAt } = connection
  return async () => {
    const pause = next * (1 + Math.random() / 2)
    next = Math.min(next * 2, longestPause)
    const isOverloaded = connection.retryAt !== retryAt
    await wait(pause + (isOverloaded ? Math.max(0, connection.retryAt - Date.now()) : 0))
    retryAt = connection.retryAt
  }
}
