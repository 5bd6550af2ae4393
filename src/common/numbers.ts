/** Exact arithmetic on the digits of a number. For sums and divisions see `decimalMath`. */
const split = (number: number | string) => {
  const [whole = '0', fraction = ''] = String(number).split('.')
  return { whole, fraction }
}

/** Multiplies without floating-point errors: 19.99 × 100 is 1999. */
export function multiplyExact(a: number | string, b: number | string) {
  const factors = [a, b].map(split)
  const product = factors.reduce((result, { whole, fraction }) => result * Number(whole + fraction), 1)
  return product / 10 ** factors.reduce((places, { fraction }) => places + fraction.length, 0)
}

/**
 * The integer part (0: "12") or the decimals (1: ".34") of a number. Decimals are cut, never rounded. To show a price,
 * use `<cn-money>`.
 */
export function numberPart(number: number | string, digits: number, part: 0 | 1) {
  const { whole, fraction } = split(number)
  if (part === 0) return whole
  return digits ? `.${fraction.slice(0, digits).padEnd(digits, '0')}` : ''
}

/** Converts fen to yuan: 2990 is "29.90". */
export const yuanOf = (fen: number | undefined) => (Number.isFinite(fen) ? (fen! / 100).toFixed(2) : '--')

/** Adds counts up. Undefined if one is unknown: a missing stock is not 0, which would mean sold out. */
export const sumOfKnown = (counts: (number | undefined)[]) =>
  counts.reduce((sum, count) => (sum === undefined || count === undefined ? undefined : sum + count), 0)
