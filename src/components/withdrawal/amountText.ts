/** Reduces input to a valid amount: digits without leading zeros, and at most one point and two decimals. */
export function amountText(typed: string) {
  const [digits = '', fraction] = typed.replace(/[^\d.]/g, '').split('.')
  const whole = digits.replace(/^0+(?=\d)/, '')
  return fraction === undefined ? whole : `${whole || '0'}.${fraction.slice(0, 2)}`
}
