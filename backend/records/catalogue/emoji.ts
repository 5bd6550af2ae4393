/** The code points of an emoji, as its picture file is named: "1f34e" for "🍎". */
export const codePoints = (emoji: string) =>
  Array.from(emoji, (part) => part.codePointAt(0)?.toString(16)).join('-')
