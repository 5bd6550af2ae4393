/** What is left of a typed amount: digits without zeros before them, one point, and two places after it. */
export function amountText(typed: string) {
  const [digits = '', fraction] = typed.replace(/[^\d.]/g, '').split('.')
  const whole = digits.replace(/^0+(?=\d)/, '')
  return fraction === undefined ? whole : `${whole || '0'}.${fraction.slice(0, 2)}`
}
