/** Reads a typed or pasted number, such as "12。5" or "¥1,200.00". Returns undefined for any other text. */
export function numberText(typed: string) {
  const text = typed
    .normalize('NFKC')
    .replace(/。/g, '.')
    .replace(/[\s,¥元]/g, '')
  return /[^\d.]/.test(text) ? undefined : text
}

/** Reads an amount like `numberText`, without leading zeros and with at most two decimals. */
export function amountText(typed: string) {
  const text = numberText(typed)
  if (text === undefined) return undefined
  const [digits = '', ...decimals] = text.split('.')
  const whole = digits.replace(/^0+(?=\d)/, '')
  return decimals.length ? `${whole || '0'}.${decimals.join('').slice(0, 2)}` : whole
}
