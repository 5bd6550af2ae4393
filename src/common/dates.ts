/** A point in time as records contain it: a server's text, milliseconds since 1970, or a Date. */
export type DateValue = Date | number | string | null | undefined

/** The mall and its servers use China's time zone, wherever the phone is. */
const zone = '+08:00'
const ahead = 8 * 3_600_000
export const day = 24 * 3_600_000

/** Midnight of a time's day, or of the day the given number of days later. */
export const midnight = (time: number, days = 0) => (Math.floor((time + ahead) / day) + days) * day - ahead

/** Midnight of a date. Months count from 0, and values may overflow. */
export const midnightOf = (year: number, month: number, date: number) => Date.UTC(year, month, date) - ahead

/** A date whose UTC parts are the mall's local time. */
export const inMallTime = (time: Date | number) => new Date(Number(time) + ahead)

/** A Date whose local parts are the mall's date, as date pickers read them. */
export function pickerDate(value: DateValue) {
  const date = inMallTime(readDate(value) ?? 0)
  return new Date(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate())
}

/** Parses a point in time. Returns undefined for invalid values. */
export function readDate(value: DateValue) {
  if (value === null || value === undefined || value === '') return undefined
  const date = new Date(typeof value === 'string' ? portable(value.trim()) : value)
  return Number.isNaN(date.getTime()) ? undefined : date
}

/**
 * Normalises texts that some phones parse differently: "2024/3/5 9:30", dates without a time (midnight in UTC), and
 * time zones without a colon.
 */
function portable(text: string) {
  const [, year = '', month = '', day = '', rest = ''] =
    /^(\d{4})[-/.](\d{1,2})[-/.](\d{1,2})(?:[T ]+(.+))?$/.exec(text) ?? []
  if (!year) return text
  const date = [year, month.padStart(2, '0'), day.padStart(2, '0')].join('-')
  const time = rest.replace(/^\d:/, '0$&').replace(/([+-]\d\d)(\d\d)$/, '$1:$2')
  return `${date}T${time || '00:00'}${/(Z|[+-]\d\d:\d\d)$/i.test(time) ? '' : zone}`
}

/**
 * Formats a time by a pattern of yyyy, MM, dd, hh, mm and ss; single letters are not padded. Returns an empty text for
 * invalid values.
 */
export function formatDate(value: DateValue, pattern = 'yyyy-MM-dd hh:mm:ss') {
  const moment = readDate(value)
  if (!moment) return ''
  const date = inMallTime(moment)
  const parts: Record<string, number> = {
    M: date.getUTCMonth() + 1,
    d: date.getUTCDate(),
    h: date.getUTCHours(),
    m: date.getUTCMinutes(),
    s: date.getUTCSeconds(),
  }
  return pattern
    .replace(/y+/, (run) => String(date.getUTCFullYear()).slice(-run.length))
    .replace(/M+|d+|h+|m+|s+/g, (run) => String(parts[run.charAt(0)]).padStart(Math.min(run.length, 2), '0'))
}
