import { formatDate, midnightOf, inMallTime } from '@/common/dates'

/** From one day to another, both included: "2026-05-01". */
export interface Days {
  from: string
  to: string
}

export const dayOf = (time: Date | number) => formatDate(time, 'yyyy-MM-dd')
export const today = (): Days => ({ from: dayOf(Date.now()), to: dayOf(Date.now()) })

/** The days up to today since as long ago. */
export function lastDays({ days = 0, months = 0 }): Days {
  const now = inMallTime(Date.now())
  const [year, month] = [now.getUTCFullYear(), now.getUTCMonth() - months]
  // A month before the 31st may have no such day.
  const date = Math.min(now.getUTCDate(), inMallTime(midnightOf(year, month + 1, 0)).getUTCDate())
  return { from: dayOf(midnightOf(year, month, date - days)), to: today().to }
}

/** First and last moment as servers want them; `between` stands between day and time. Empty texts without days. */
export const momentsOf = (days: Days | undefined, between: ' ' | 'T') =>
  days ? ([`${days.from}${between}00:00:00`, `${days.to}${between}23:59:59`] as const) : (['', ''] as const)
