/** Chinese characters take twice the room of Latin ones. */
const width = (letter: string) => (letter.charCodeAt(0) > 255 ? 2 : 1)

/** The room that a text takes: 2 for each Chinese character, 1 for each Latin one. */
export const displayWidth = (text = '') => [...text].reduce((sum, letter) => sum + width(letter), 0)

/** Cuts a text to a display width; the suffix shows that something is gone. */
export function truncateByWidth(text: string, limit: number, suffix = '…') {
  let room = limit
  const letters = [...text]
  const end = letters.findIndex((letter) => (room -= width(letter)) < 0)
  return end < 0 ? text : letters.slice(0, end).join('') + suffix
}

/** A card's or an identity's number as others may see it: its first and last four characters. */
export const maskedNumber = (number: string, stars = 4) =>
  number.length > 8 ? `${number.slice(0, 4)}${'*'.repeat(stars)}${number.slice(-4)}` : number

/** A mobile number as others may see it. */
export const maskedPhone = (phone: string) => phone.replace(/(\d{3})\d{4}(\d{4})/, '$1****$2')

/** A hotline as people read it: 400-000-1688. */
export const groupedPhone = (phone: string) => phone.replace(/(\d{3})(\d{3})(\d{4})/, '$1-$2-$3')
