import { formatDate, midnightOf, inMallTime } from '@/common/dates'
import { serverNow } from '@/common/serverClock'

/** A range of days, including both ends: "2026-05-01". */
export interface Days {
  from: string
  to: string
}

export const dayOf = (time: Date | number) => formatDate(time, 'yyyy-MM-dd')
export const today = (): Days => ({ from: dayOf(serverNow()), to: dayOf(serverNow()) })

/** Returns the range that started the given time ago and ends today. */
export function lastDays({ days = 0, months = 0 }): Days {
  const now = inMallTime(serverNow())
  const [year, month] = [now.getUTCFullYear(), now.getUTCMonth() - months]
  // The earlier month may be shorter: a month before the 31st can be the 28th.
  const date = Math.min(now.getUTCDate(), inMallTime(midnightOf(year, month + 1, 0)).getUTCDate())
  return { from: dayOf(midnightOf(year, month, date - days)), to: today().to }
}

/**
 * Returns the first and last moment of a range in the format of the servers. `between` separates date and time. Empty
 * texts without a range.
 */
export const momentsOf = (days: Days | undefined, between: ' ' | 'T') =>
  days ? ([`${days.from}${between}00:00:00`, `${days.to}${between}23:59:59`] as const) : (['', ''] as const)
