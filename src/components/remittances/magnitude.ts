const words = ['千', '万', '十万', '百万', '千万', '亿', '十亿', '百亿', '千亿', '万亿']

/** How large a typed amount is, in a word: "万" from 10000 on. Small ones need none. */
export function magnitude(amount: string) {
  const digits = /^0*(\d*)/.exec(amount)?.[1] ?? ''
  return words[Math.min(digits.length, 13) - 4] ?? ''
}
