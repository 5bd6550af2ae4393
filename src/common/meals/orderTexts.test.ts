import { expect, it } from 'vitest'
import type { MealOrder } from '../api/mealOrders'
import { quantityOf } from './orderTexts'

it.each([
  ['30', '10', 3],
  ['9.99', '3.33', 3],
  ['333', '10', undefined],
  ['30', '0', 0],
])('counts the coupons bought for %s at %s each', (amount, price, quantity) => {
  expect(quantityOf({ amount, price } as MealOrder)).toBe(quantity)
})
