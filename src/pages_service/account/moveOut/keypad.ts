export interface Keypad {
  /** The most characters that a value may have, its point included. */
  leng: number | string
  /** Places after the point. */
  decimal: number | string
  /** Of money no leading zeros are left, and nothing of it is 0. */
  isMoney: boolean
}

/** The value once another key has been tapped. */
export function typed(value: string, key: string, { leng, decimal, isMoney }: Keypad) {
  if ((key === '.' && value.includes('.')) || value.length >= Number(leng)) return value
  const next = value + key
  if (value.includes('.')) {
    const [whole = '', fraction = ''] = next.split('.')
    return `${whole.replace(/^0+$/, '0')}.${fraction.slice(0, Number(decimal))}`
  }
  return isMoney ? next.replace(/^0+(?=\d)/, '') : next
}

/** Without its last character. */
export const shortened = (value: string, isMoney: boolean) => value.slice(0, -1) || (isMoney ? '0' : '')
