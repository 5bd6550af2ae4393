/** What is left of a typed amount: digits without zeros before them, one point, and two places after it. */
export function amountText(typed: string) {
  const [digits = '', fraction] = typed.replace(/[^\d.]/g, '').split('.')
  const whole = digits.replace(/^0+(?=\d)/, '')
  if (fraction === undefined) return whole
  return whole ? `${whole}.${fraction.slice(0, 2)}` : '0.'
}
