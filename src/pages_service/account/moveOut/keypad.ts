export interface Keypad {
  /** Maximum length of the value, including the decimal point. */
  leng: number | string
  /** Decimal places. */
  decimal: number | string
  /** Amounts have no leading zeros, and an empty amount is 0. */
  isMoney: boolean
}

/** Returns the value after another key. */
export function withKey(value: string, key: string, { leng, decimal, isMoney }: Keypad) {
  if ((key === '.' && value.includes('.')) || value.length >= Number(leng)) return value
  const next = value + key
  if (value.includes('.')) {
    const [whole = '', fraction = ''] = next.split('.')
    return `${whole.replace(/^0+$/, '0')}.${fraction.slice(0, Number(decimal))}`
  }
  return isMoney ? next.replace(/^0+(?=\d)/, '') : next
}

/** Returns the value without its last character. */
export const withoutLastKey = (value: string, isMoney: boolean) => value.slice(0, -1) || (isMoney ? '0' : '')
