const digits = '零壹贰叁肆伍陆柒捌玖'
const places = ['', '拾', '佰', '仟']
const groups = ['', '万', '亿', '万亿']

/** An amount in Chinese capital numerals: 壹佰圆伍角. Without the sign; fractions of a fen are cut off. */
export function capitalMoney(amount: number) {
  // More decimals than needed, so that 1.15 does not lose its last fen to rounding.
  const [whole = '', fraction = ''] = Math.abs(amount).toFixed(8).split('.')
  const small = ['角', '分']
    .map((unit, index) => ({ unit, digit: Number(fraction[index]) }))
    .map(({ unit, digit }) => (digit ? digits[digit] + unit : ''))
    .join('')
  if (whole === '0') return small || '零圆整'
  return `${wholeNumber(whole)}圆${small || '整'}`
}

/** Zeros between other digits are read as a single 零; those at the end of a group of four are not read. */
function wholeNumber(number: string) {
  let text = ''
  let zero = false
  for (const [index, letter] of [...number].entries()) {
    const place = number.length - 1 - index
    const digit = Number(letter)
    if (digit) text += (zero ? '零' : '') + digits[digit] + places[place % 4]
    zero = !digit
    if (place % 4 === 0) {
      const group = Number(number.slice(Math.max(0, index - 3), index + 1))
      if (group) text += groups[place / 4]
      zero = !group
    }
  }
  return text
}
