/**
 * The stand-in stores money in fen. Requests and responses use yuan: most servers as a text with two decimals, some as
 * a number.
 */
export const yuan = (fen: number) => (fen / 100).toFixed(2)
export const yuanNumber = (fen: number) => fen / 100
export const fenOf = (yuan: unknown) => Math.round(Number(yuan) * 100)
