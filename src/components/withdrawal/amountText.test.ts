import { expect, it } from 'vitest'
import { amountText } from './amountText'

it.each([
  ['12.345', '12.34'],
  ['1.2.3', '1.2'],
  ['1a2', '12'],
  ['.', '0.'],
  ['.50', '0.50'],
  ['0.005', '0.00'],
  ['1200', '1200'],
  ['0012.345', '12.34'],
  ['00.5', '0.5'],
  ['元', ''],
])('reduces the input %s to %s', (text, kept) => {
  expect(amountText(text)).toBe(kept)
})
