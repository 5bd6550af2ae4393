import { formatDate, midnight } from '../src/common/dates'

/** Times in the servers' format: "2026-05-20" and "2026-05-20 16:16:27", or "" when there is none. */
export const dayText = (time: number) => formatDate(time, 'yyyy-MM-dd')
export const timeText = (time: number | undefined) => (time ? formatDate(time) : '')

export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

/** 0 is Sunday. 1970-01-01 was a Thursday. */
const weekday = (time: number) => ((midnight(time) - midnight(0)) / day + 4) % 7

/** The same time of day after the given number of working days. */
export function workdaysAfter(time: number, count: number) {
  let at = time
  for (let left = count; left > 0;) {
    at += day
    if (weekday(at) % 6) left--
  }
  return at
}
