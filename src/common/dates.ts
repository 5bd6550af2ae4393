/** A moment as records hold it: a text of a server, milliseconds since 1970, or a date. */
export type DateValue = Date | number | string | null | undefined

/** Reads a moment. A text without a time zone is in the phone's own; nothing for what is no date. */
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
  return `${date}T${time || '00:00'}`
}

/**
 * Writes a moment by a pattern of yyyy, MM, dd, hh, mm and ss; a single letter gives the plain number. The empty
 * text for what is no date.
 */
export function formatDate(value: DateValue, pattern = 'yyyy-MM-dd hh:mm:ss') {
  const date = readDate(value)
  if (!date) return ''
  const parts: Record<string, number> = {
    M: date.getMonth() + 1,
    d: date.getDate(),
    h: date.getHours(),
    m: date.getMinutes(),
    s: date.getSeconds(),
  }
  return pattern
    .replace(/y+/, (run) => String(date.getFullYear()).slice(-run.length))
    .replace(/M+|d+|h+|m+|s+/g, (run) => String(parts[run.charAt(0)]).padStart(Math.min(run.length, 2), '0'))
}
