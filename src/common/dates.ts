/** A moment as records hold it: a text of a server, milliseconds since 1970, or a date. */
export type DateValue = Date | number | string | null | undefined

/** The mall lives by China's time, wherever the phone is: all texts of its servers do. */
const zone = '+08:00'
const ahead = 8 * 3_600_000
const day = 24 * 3_600_000

/** Midnight of the day of a moment, or of one so many days later. */
export const midnight = (time: number, days = 0) => (Math.floor((time + ahead) / day) + days) * day - ahead

/** The midnight with which a day begins; months count from 0, and parts may run over. */
export const midnightOf = (year: number, month: number, date: number) => Date.UTC(year, month, date) - ahead

/** A date whose UTC parts are what the mall's clock shows. */
export const inMallTime = (time: Date | number) => new Date(Number(time) + ahead)

/** Reads a moment; nothing for what is no date. */
export function readDate(value: DateValue) {
  if (value === null || value === undefined || value === '') return undefined
  const date = new Date(typeof value === 'string' ? portable(value.trim()) : value)
  return Number.isNaN(date.getTime()) ? undefined : date
}

/** Not every phone reads "2024/3/5 9:30", a bare date means midnight in London, and a zone needs its colon. */
function portable(text: string) {
  const [, year = '', month = '', day = '', rest = ''] =
    /^(\d{4})[-/.](\d{1,2})[-/.](\d{1,2})(?:[T ]+(.+))?$/.exec(text) ?? []
  if (!year) return text
  const date = [year, month.padStart(2, '0'), day.padStart(2, '0')].join('-')
  const time = rest.replace(/^\d:/, '0$&').replace(/([+-]\d\d)(\d\d)$/, '$1:$2')
  return `${date}T${time || '00:00'}${/(Z|[+-]\d\d:\d\d)$/i.test(time) ? '' : zone}`
}

/**
 * Writes a moment by a pattern of yyyy, MM, dd, hh, mm and ss; a single letter gives the plain number. The empty
 * text for what is no date.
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
