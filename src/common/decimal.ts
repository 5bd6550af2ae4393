import Decimal from 'decimal.js'

type Amount = number | string | null | undefined

/** An amount of money as an exact decimal. Missing values count as 0. */
const state = (value: Amount) => {
  const text = value === null || value === undefined || value === '' ? '0' : String(value)
  try {
    return new Exact(text)
  } catch {
    throw new Error(`Parameter is not a number: ${text}`)
  }
}

const Exact = Decimal.clone({ precision: 60, toExpNeg: -60, toExpPos: 60 })

const modes = {
  CEILING: Decimal.ROUND_CEIL,
  DOWN: Decimal.ROUND_DOWN,
  FLOOR: Decimal.ROUND_FLOOR,
  HALF_DOWN: Decimal.ROUND_HALF_DOWN,
  HALF_EVEN: Decimal.ROUND_HALF_EVEN,
  HALF_UP: Decimal.ROUND_HALF_UP,
  UP: Decimal.ROUND_UP,
}

/** Keeps the larger number of decimals: 1.10 and 2.2 add up to 3.30. */
const decimals = (...values: Amount[]) =>
  Math.max(...values.map((value) => String(value ?? '').split('.')[1]?.length ?? 0))

export const decimalMath = {
  state,
  add: (a: Amount, b: Amount) => state(a).plus(state(b)).toFixed(decimals(a, b)),
  subtract: (a: Amount, b: Amount) => state(a).minus(state(b)).toFixed(decimals(a, b)),
  multiply: (a: Amount, b: Amount) => state(a).times(state(b)).toFixed(),
  divide(a: Amount, b: Amount, precision = 8) {
    const divisor = state(b)
    if (divisor.isZero()) throw new Error('Cannot divide by 0')
    return state(a).dividedBy(divisor).toDecimalPlaces(precision, modes.HALF_EVEN).toNumber()
  },
  round: (value: Amount, places = 2, mode: keyof typeof modes = 'HALF_EVEN') =>
    state(value).toFixed(places, modes[mode]),
  abs: (value: Amount) => state(value).abs().toFixed(),
  ceil: (value: Amount) => state(value).ceil().toFixed(),
  floor: (value: Amount) => state(value).floor().toFixed(),
  /** Negative, 0 or positive, as in a sort function. */
  compare: (a: Amount, b: Amount) => state(a).comparedTo(state(b)),
}

/** Rounds a price for display. */
export const roundTo = (value: Amount, places = 2) => decimalMath.round(value, places)
