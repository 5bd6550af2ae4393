import type { Yuan } from '@/common/api/goods'
import { decimalMath } from '@/common/decimal'

/**
 * How many units one payment may be for, by what the channel takes at once. Of large amounts it is drawn by lot, so
 * that not everybody comes up against the same limit of a partner.
 */
export function unitCap(limit: Yuan | undefined, price: Yuan, draw = Math.random) {
  if (!Number(limit) || !Number(price) || decimalMath.compare(limit, price) <= 0) return 0
  const most = Math.floor(decimalMath.divide(limit, price))
  const tens = Math.floor(most / 10)
  return tens <= 1 ? most : 10 * Math.max(1, Math.ceil(draw() * tens))
}

/** The same of goods money, which has no limit but itself. Who has too little sees what he could buy. */
export function moneyCap(money: Yuan, price: Yuan, today: number) {
  if (!Number(price)) return 0
  const affordable = Math.floor(decimalMath.divide(money, price))
  return affordable >= 1 ? Math.min(affordable, today) : today > 1 ? today : 0
}

/** How many units somebody begins with who pays from his goods money: as many as it is enough for. */
export function moneyCount(money: Yuan, price: Yuan, today: number) {
  const most = decimalMath.compare(money, 150_000) > 0 ? 150_000 : money
  if (!Number(price) || decimalMath.compare(most, price) <= 0) return 1
  return Math.min(Math.floor(decimalMath.divide(most, price)), today)
}
