/** Returns the readable (Chinese) texts in a response. */
export const textsIn = (value: unknown): string[] =>
  typeof value === 'object' && value
    ? Object.values(value).flatMap(textsIn)
    : typeof value === 'string' && /[\u4e00-\u9fff]{2}/.test(value)
      ? [value]
      : []
