import { expect, it } from 'vitest'
import { capitalMoney } from './capitalMoney'

it.each([
  [0, '零圆整'],
  [0.05, '伍分'],
  [1.15, '壹圆壹角伍分'],
  [10, '壹拾圆整'],
  [-3.5, '叁圆伍角'],
  [100.5, '壹佰圆伍角'],
  [1001.01, '壹仟零壹圆壹分'],
  [10001, '壹万零壹圆整'],
  [105000.07, '壹拾万伍仟圆柒分'],
  [100000000, '壹亿圆整'],
  [100005000, '壹亿零伍仟圆整'],
  [123456789.12, '壹亿贰仟叁佰肆拾伍万陆仟柒佰捌拾玖圆壹角贰分'],
])('writes %s in capital numerals', (amount, text) => expect(capitalMoney(amount)).toBe(text))
