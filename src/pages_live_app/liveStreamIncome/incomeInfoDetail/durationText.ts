/** Formats a duration: "0:12:5" becomes "12分5秒". */
export function durationText(duration = '') {
  const parts = duration.split(':').map(Number)
  const first = parts.findIndex(Boolean)
  return parts
    .map((part, index) => `${part}${['时', '分', '秒'][index]}`)
    .slice(first < 0 ? 2 : first)
    .join('')
}
