/** "🍎" by its code points, as its picture is named: "1f34e". */
export const codePoints = (emoji: string) =>
  Array.from(emoji, (part) => part.codePointAt(0)?.toString(16)).join('-')
