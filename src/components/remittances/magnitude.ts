const words = ['千', '万', '十万', '百万', '千万', '亿', '十亿', '百亿', '千亿', '万亿']

/** Returns the magnitude of an amount as a word, such as "万" from 10000 on. Empty below 1000. */
export function magnitude(amount: string) {
  const digits = /^0*(\d*)/.exec(amount)?.[1] ?? ''
  return words[Math.min(digits.length, 13) - 4] ?? ''
}
