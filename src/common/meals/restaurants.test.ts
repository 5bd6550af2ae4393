import { expect, it } from 'vitest'
import type { RestaurantSummary } from '../api/mealRestaurants'
import { isServing } from './restaurants'

it.each([
  ['09:00', '21:00', '12:00', true],
  ['09:00', '21:00', '21:00', false],
  ['17:00', '02:00', '23:30', true],
  ['17:00', '02:00', '01:30', true],
  ['17:00', '02:00', '12:00', false],
  [undefined, '21:00', '12:00', undefined],
])('a restaurant open from %s to %s serves at %s: %s', (businessStartTime, businessEndTime, time, serves) => {
  const at = Date.parse(`2026-05-20T${time}:00+08:00`)
  expect(isServing({ businessStartTime, businessEndTime } as RestaurantSummary, at)).toBe(serves)
})
