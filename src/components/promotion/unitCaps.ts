import type { Yuan } from '@/common/api/goods'
import { decimalMath } from '@/common/decimal'

/**
 * Maximum number of units in a single payment, from the channel's limit, if it has one. From 20 units on it is a random
 * multiple of ten, so that buyers do not all reach the same limit of a payment partner.
 */
export function unitCap(limit: Yuan | undefined, price: Yuan, draw = Math.random) {
  if (!Number(price)) return 0
  if (!Number(limit)) return Infinity
  if (decimalMath.compare(limit, price) <= 0) return 0
  const max = Math.floor(decimalMath.divide(limit, price))
  const tens = Math.floor(max / 10)
  return tens <= 1 ? max : 10 * Math.max(1, Math.ceil(draw() * tens))
}

/**
 * Maximum number of units when paying from goods money, which has no other limit than the balance. If the balance does
 * not cover a single unit, the daily limit is returned, so that buyers see what they could buy.
 */
export function moneyCap(money: Yuan, price: Yuan, today: number) {
  if (!Number(price)) return 0
  const affordable = Math.floor(decimalMath.divide(money, price))
  return affordable >= 1 ? Math.min(affordable, today) : today > 1 ? today : 0
}

/** Preselected number of units when paying from goods money: as many as the balance covers. */
export function moneyCount(money: Yuan, price: Yuan, today: number) {
  const max = decimalMath.compare(money, 150_000) > 0 ? 150_000 : money
  if (!Number(price) || decimalMath.compare(max, price) <= 0) return 1
  return Math.min(Math.floor(decimalMath.divide(max, price)), today)
}
