interface Rule {
  /** The unit for ten thousand. */
  unit: 'w' | '万'
  decimals: 1 | 2
  /** Uses "亿" from 100000000 on. */
  hundredMillions?: true
  /** Leaves out decimals that are all 0: "2w". */
  short?: true
  /** 10000 itself is still written in digits. */
  above?: true
  /** Shows "100万+" above a million. */
  capped?: true
  /** Rounds ties up instead of to even. */
  tiesUp?: true
  /** The count is in hundredths, and a space precedes the unit. */
  hundredths?: true
}

/** Each part of the app shortens large counts differently. */
const rules = {
  /** Views, likes and shares of the discovery feed and of the promotion market: 1.23w */
  feed: { unit: 'w', decimals: 2 },
  /** Viewers of live rooms, figures of a live user: 1.0w, 1.2亿 */
  viewers: { unit: 'w', decimals: 1, hundredMillions: true, tiesUp: true },
  /** Figures of short videos and inside a live room: 1w, 1.2w, 1.5亿 */
  compact: { unit: 'w', decimals: 1, hundredMillions: true, tiesUp: true, short: true },
  /** Counts in the older video pages and the live data page: 10000, 1.2万 */
  above: { unit: '万', decimals: 1, tiesUp: true, above: true },
  /** Buyers in the voucher mall: 2万, 1.50万 */
  buyers: { unit: '万', decimals: 2, short: true },
  /** Sales of new goods: 2.00万 */
  sales: { unit: '万', decimals: 2 },
  /** Figures of the anchor centre, viewers in the mini program: 1.2万 */
  anchor: { unit: '万', decimals: 1 },
  /** Reservations, watchers and buyers: 1.2万, 100万+ */
  crowd: { unit: '万', decimals: 1, capped: true },
  /** Stock and sales of goods in live rooms: 1.20万, 100万+ */
  stock: { unit: '万', decimals: 2, capped: true },
  /** Values of gifts and rankings: 12.5, 1.23 万, 1.23 亿 */
  gifts: { unit: '万', decimals: 2, hundredMillions: true, hundredths: true },
} satisfies Record<string, Rule>

export type CountRule = keyof typeof rules

/** Shortens a count by the rule of its area. Missing values are shown as "0". */
export function countText(count: number | string | null | undefined, name: CountRule) {
  const rule: Rule = rules[name]
  const one = rule.hundredths ? 100 : 1
  const value = Number(count) || 0
  const size = value / one
  if (size < 10_000 || (rule.above && size === 10_000)) return String(size)
  if (rule.capped && size > 1_000_000) return '100万+'

  const inHundredMillions = rule.hundredMillions && size >= 100_000_000
  const digits = rounded(value, (inHundredMillions ? 100_000_000 : 10_000) * one, rule)
  return `${digits}${rule.hundredths ? ' ' : ''}${inHundredMillions ? '亿' : rule.unit}`
}

/** Uses whole numbers, since quotients such as 1.225 have no exact floating-point form. */
function rounded(value: number, unit: number, { decimals, short, tiesUp }: Rule) {
  const step = unit / 10 ** decimals
  const steps = Math.floor(value / step)
  const over = (value % step) * 2 - step
  const up = over > 0 || (over === 0 && (tiesUp || steps % 2 === 1))
  const text = ((steps + Number(up)) / 10 ** decimals).toFixed(decimals)
  return short ? text.replace(/\.0+$/, '') : text
}
