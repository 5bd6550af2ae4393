/**
 * Reads a typed or pasted amount, such as "12。5" or "¥1,200.00". The result has no leading zeros and at most two
 * decimals. Returns undefined for any other text.
 */
export function amountText(typed: string) {
  const text = typed
    .normalize('NFKC')
    .replace(/。/g, '.')
    .replace(/[\s,¥元]/g, '')
  if (/[^\d.]/.test(text)) return undefined
  const [digits = '', ...decimals] = text.split('.')
  const whole = digits.replace(/^0+(?=\d)/, '')
  return decimals.length ? `${whole || '0'}.${decimals.join('').slice(0, 2)}` : whole
}
