/** Formats a duration in ms as hours and minutes. */
export function hoursText(length: number | null | undefined) {
  const minutes = Math.floor((length || 0) / 60_000)
  return `${Math.floor(minutes / 60)}小时 ${minutes % 60}分钟`
}
