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

it.each([
  ['an unpaid order', { amount: '120', buyCouponNum: 0 }],
  ['a gift', { amount: '0', buyCouponNum: 6 }],
])('counts the coupons from a friend: %s', (_, order) => {
  expect(quantityOf({ ...order, price: '20', sellOrderNo: '1' } as MealOrder)).toBe(6)
})
