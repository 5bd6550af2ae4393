/** What is left of a typed amount: digits, one point, and two places after it. */
export function amountText(typed: string) {
  const [whole = '', fraction] = typed.replace(/[^\d.]/g, '').split('.')
  if (fraction === undefined) return whole
  return whole ? `${whole}.${fraction.slice(0, 2)}` : '0.'
}
