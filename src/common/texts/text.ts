/** The length of a text, with an emoji as one character. */
export const lengthOf = (text: string) => [...text].length

/** Cuts a text to a number of characters and appends the suffix if anything was cut. Emoji are never cut in half. */
export function truncate(text: string, limit: number, suffix = '...') {
  const letters = [...text]
  return letters.length > limit ? letters.slice(0, limit).join('') + suffix : text
}

/** Chinese characters are twice as wide as Latin ones. */
const width = (letter: string) => (letter.charCodeAt(0) > 255 ? 2 : 1)

/** The display width of a text: 2 for each Chinese character, 1 for each Latin one. */
export const displayWidth = (text = '') => [...text].reduce((sum, letter) => sum + width(letter), 0)

/** Cuts a text to a display width and appends the suffix if anything was cut. */
export function truncateByWidth(text: string, limit: number, suffix = '…') {
  let room = limit
  const letters = [...text]
  const end = letters.findIndex((letter) => (room -= width(letter)) < 0)
  return end < 0 ? text : letters.slice(0, end).join('') + suffix
}

/** Masks the number of a card or an identity card, except for the first and last four characters. */
export const maskedNumber = (number: string, stars = 4) =>
  number.length > 8 ? `${number.slice(0, 4)}${'*'.repeat(stars)}${number.slice(-4)}` : number

/** Masks the middle of a mobile number: 138****0001. */
export const maskedPhone = (phone: string) => phone.replace(/(\d{3})\d{4}(\d{4})/, '$1****$2')

/** Formats a hotline's number: 400-000-1688. */
export const groupedPhone = (phone: string) => phone.replace(/(\d{3})(\d{3})(\d{4})/, '$1-$2-$3')
