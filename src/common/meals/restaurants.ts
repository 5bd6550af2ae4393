import type { RestaurantSummary } from '../api/mealRestaurants'
import { inMallTime } from '../dates'
import { partsOf } from '../lists'
import { serverNow } from '../serverClock'

const minutesOf = (time: string) => {
  const [hours = NaN, minutes = 0] = time.split(':').filter(Boolean).map(Number)
  return hours * 60 + minutes
}

/** Whether a restaurant is open; undefined when its hours are unknown. Some close after midnight. */
export function isServing(
  { businessStartTime = '', businessEndTime = '' }: RestaurantSummary,
  at = serverNow(),
) {
  const [from, to] = [minutesOf(businessStartTime), minutesOf(businessEndTime)]
  if (Number.isNaN(from) || Number.isNaN(to)) return undefined
  const clock = inMallTime(at)
  const now = clock.getUTCHours() * 60 + clock.getUTCMinutes()
  return from < to ? now >= from && now < to : now >= from || now < to
}

export const hoursOf = ({ businessStartTime = '', businessEndTime = '' }: RestaurantSummary) =>
  `${businessStartTime}-${businessEndTime}`

/** "1234.50m" */
export const distanceText = (metres: number | undefined) =>
  Number.isFinite(metres) ? `${metres!.toFixed(2)}m` : ''

export const photosOf = ({ imageUrl }: RestaurantSummary) => partsOf(imageUrl)
