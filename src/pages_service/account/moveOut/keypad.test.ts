import { expect, it } from 'vitest'
import { withoutLastKey, withKey } from './keypad'

const money = { leng: 10, decimal: 2, isMoney: true }
it.each([
  ['00', '0', money],
  ['.', '0.', money],
  ['5.123', '5.12', money],
  ['5..1', '5.1', money],
  ['1234567.890', '1234567.89', money],
  ['0042', '0042', { leng: 6, decimal: 0, isMoney: false }],
])('types %s as %s', (keys, value, keypad) => {
  expect([...keys].reduce((text, key) => withKey(text, key, keypad), keypad.isMoney ? '0' : '')).toBe(value)
})

it('returns 0 after deleting the last digit of an amount, and an empty password', () => {
  expect(withoutLastKey('5', true)).toBe('0')
  expect(withoutLastKey('5', false)).toBe('')
})
