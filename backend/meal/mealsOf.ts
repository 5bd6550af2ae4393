import { recordsOf } from '../records/recordsOf'
import { createMeals } from './records'
import { seedMeals } from './seeds'

/** Orders, coupons and money of a world's restaurants. */
export const mealsOf = recordsOf(
  (world) => {
    const meals = createMeals(world)
    seedMeals(meals, world)
    return meals
  },
  (meals, now) => meals.passTime(now),
)
