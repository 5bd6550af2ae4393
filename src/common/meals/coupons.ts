import type { MealRates } from '../api/mealRestaurants'
import { decimalMath } from '../decimal'

/** How money becomes coupons: those that are bought, and those that are given to who stores money. */
export type CouponWay = 'purchase' | 'recharge'

/** How many coupons of this worth an amount brings, with two decimals at most: the last one may be a part. */
export function couponsFor(
  amount: number | string,
  price: number | string | undefined,
  rates: MealRates | undefined,
  way: CouponWay,
) {
  if (!Number(amount) || !Number(price)) return 0
  const shares = [rates?.[`${way}CouponRatio`], rates?.[`${way}Rate`]]
  const count = shares.reduce<number | string>(
    (product, percent) => decimalMath.multiply(product, decimalMath.divide(percent, 100, 2)),
    decimalMath.divide(amount, price, 2),
  )
  return Number(decimalMath.round(count, 2, 'DOWN'))
}

/** How many coupons an amount takes: the last one is used up. */
export const couponsNeeded = (amount: number | string, price: number | string) =>
  Number(decimalMath.ceil(decimalMath.divide(amount, price)))

/** What coupons pay at most. */
export const worthOf = (count: number | string, price: number | string) =>
  Number(decimalMath.floor(decimalMath.multiply(count, price)))

/** Points that an amount takes. */
export const pointsNeeded = (amount: number | string, rate: number | string) =>
  Number(decimalMath.ceil(decimalMath.multiply(amount, rate)))
