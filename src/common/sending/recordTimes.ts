import { readDate, type DateValue } from '../dates'
import { sendingPeriod } from './sentRequests'
import type { Period, SentRequest } from './types'

/** In ms. Records have whole seconds, and the app follows the servers' clock only roughly. */
export const inaccuracy = 5_000
/** In ms. Some records have whole minutes, or times of another server with a slower clock. */
export const maxInaccuracy = 120_000

/** In ms. A phone can hold a request back while it has no network. */
const maxDelay = 3_600_000

const earliestTime = (request: SentRequest) => sendingPeriod(request).from - maxInaccuracy

/** In ms. A record whose time has no seconds, such as "2026-05-20 16:16", was created within that minute. */
const precisionOf = (value: DateValue) =>
  typeof value === 'string' && /[T ]\d{1,2}:\d{2}$/.test(value.trim()) ? 59_999 : 0

/**
 * First and last moment at which a record can have been created. A record without a readable time may have any: it
 * counts as uncertain.
 */
export function periodOf(request: SentRequest, value: DateValue): Period {
  const from = readDate(value)?.getTime() ?? earliestTime(request)
  return { from, to: from + precisionOf(value) }
}

/** Whether a record can be the result of a request, judging by its time. */
export function canBeResult(request: SentRequest, recordedAt: DateValue) {
  const { from, to } = periodOf(request, recordedAt)
  return to >= earliestTime(request) && from <= request.settledAt + maxDelay
}

/** Whether a record and those before it are too old to matter for a request. Lists start with the latest record. */
export const isTooOld = (request: SentRequest, recordedAt: DateValue) =>
  periodOf(request, recordedAt).to < earliestTime(request) - maxInaccuracy
