const two = (part: number) => String(part).padStart(2, '0')

/** Times as the servers write them: local, "2026-05-20" and "2026-05-20 16:16:27". */
export function dayText(time: number) {
  const date = new Date(time)
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
}
export function timeText(time: number) {
  const date = new Date(time)
  return `${dayText(time)} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`
}

export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

/** The same time so many working days later. */
export function workdaysAfter(time: number, count: number) {
  const date = new Date(time)
  for (let left = count; left > 0;) {
    date.setDate(date.getDate() + 1)
    if (date.getDay() % 6) left--
  }
  return date.getTime()
}
