import type { FoundResult } from './types'

interface Counts {
  /** Number of items before the request, as the page showed it. */
  before: number
  taken: number
  /** The current number. A server may leave out items of which none are left. */
  now: number | undefined
}

/**
 * Recognises the result of a request that appears in no record by the number of items left. If another number of items
 * has been taken, the match is uncertain and the user decides.
 */
export function foundByCount({ before, taken, now = 0 }: Counts): FoundResult<null> | undefined {
  if (now >= before) return undefined
  return { data: null, isUncertain: now !== before - taken, change: `剩余数量从${before}变为${now}` }
}
