import type { FoundResult } from './sendOnce'

/**
 * The result of a request that no record shows, but a changed number of items. When the number has also changed for
 * other reasons, the user has to decide.
 */
export function foundByCount(before: number, now = 0, taken: number): FoundResult<null> | undefined {
  return now === before ? undefined : { data: null, isUncertain: now !== before - taken }
}
