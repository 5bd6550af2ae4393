import { expect, it } from 'vitest'
import { amountText } from './amountText'

it.each([
  ['12.345', '12.34'],
  ['1.2.3', '1.23'],
  ['12。5', '12.5'],
  ['１２．５', '12.5'],
  ['¥1,200.00', '1200.00'],
  ['.', '0.'],
  ['.50', '0.50'],
  ['0.005', '0.00'],
  ['0012.345', '12.34'],
  ['00.5', '0.5'],
  ['元', ''],
  ['1a2', undefined],
  ['-5', undefined],
])('reads the input %s as %s', (text, amount) => {
  expect(amountText(text)).toBe(amount)
})
