/**
 * Small exact arithmetic on decimal digits, for pages that need no more. Amounts that are added up or divided go
 * through `decimalMath`.
 */
const split = (number: number | string) => {
  const [whole = '0', fraction = ''] = String(number).split('.')
  return { whole, fraction }
}

/** The product without the error of floating-point numbers: 19.99 × 100 is 1999. */
export function multiplyExact(a: number | string, b: number | string) {
  const factors = [a, b].map(split)
  const product = factors.reduce((result, { whole, fraction }) => result * Number(whole + fraction), 1)
  return product / 10 ** factors.reduce((places, { fraction }) => places + fraction.length, 0)
}

/**
 * One half of a number, for a price whose yuan and fen have different sizes: part 0 is "12", part 1 is ".34".
 * Further decimals are cut, never rounded.
 */
export function numberPart(number: number | string, digits: number, part: 0 | 1) {
  const { whole, fraction } = split(number)
  if (part === 0) return whole
  return digits ? `.${fraction.slice(0, digits).padEnd(digits, '0')}` : ''
}

/** Some servers count money in fen: 2990 is "29.90". */
export const yuanOf = (fen: number | undefined) => (Number.isFinite(fen) ? (fen! / 100).toFixed(2) : '--')
