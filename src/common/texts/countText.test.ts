import { expect, it } from 'vitest'
import { countText, type CountRule } from './countText'

const cases: [rule: CountRule, texts: Record<string, string>][] = [
  ['feed', { 9999: '9999', 10000: '1.00w', 12250: '1.22w', 12350: '1.24w', 99999: '10.00w' }],
  ['viewers', { 9999: '9999', 10000: '1.0w', 12345: '1.2w', 123456789: '1.2亿' }],
  ['compact', { 10000: '1w', 12345: '1.2w', 12500: '1.3w', 99999: '10w', 150000000: '1.5亿' }],
  ['above', { 10000: '10000', 10001: '1.0万', 15600: '1.6万' }],
  ['buyers', { 9999: '9999', 15000: '1.50万', 20000: '2万' }],
  ['anchor', { 10000: '1.0万', 12500: '1.2万', 13500: '1.4万', 2000000: '200.0万' }],
  ['crowd', { 9999: '9999', 1000000: '100.0万', 1000001: '100万+' }],
  ['stock', { 10000: '1.00万', 1000000: '100.00万', 1000001: '100万+' }],
  ['gifts', { 1250: '12.5', 999999: '9999.99', 1234567: '1.23 万', 12345678900: '1.23 亿' }],
]

it.each(cases)('shortens counts by the rule "%s"', (rule, texts) => {
  for (const [count, text] of Object.entries(texts)) expect(countText(count, rule)).toBe(text)
  for (const nothing of [0, '0', '', null, undefined]) expect(countText(nothing, rule)).toBe('0')
})
