import type { MealRates } from '../api/mealRestaurants'
import { decimalMath } from '../decimal'

/** How money becomes coupons: by buying them, or as a bonus for storing money. */
export type CouponWay = 'purchase' | 'recharge'

/** Number of coupons for an amount, with up to two decimals: the last coupon may be partial. */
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

/**
 * An amount with two decimals, or "--" if it is missing. Further decimals are dropped: rounded up, it would be more
 * than the user has.
 */
export const cutAmount = (amount: number | string | undefined) =>
  amount === undefined ? '--' : decimalMath.round(amount, 2, 'DOWN')

/** Coupons needed for an amount, rounded up. The last one is used completely. */
export const couponsNeeded = (amount: number | string, price: number | string) =>
  Number(decimalMath.ceil(decimalMath.divide(amount, price)))

/** Value of coupons, rounded down. */
export const worthOf = (count: number | string, price: number | string) =>
  Number(decimalMath.floor(decimalMath.multiply(count, price)))

/** Points needed for an amount, rounded up. */
export const pointsNeeded = (amount: number | string, rate: number | string) =>
  Number(decimalMath.ceil(decimalMath.multiply(amount, rate)))
