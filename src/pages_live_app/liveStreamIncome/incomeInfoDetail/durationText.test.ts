import { expect, it } from 'vitest'
import { durationText } from './durationText'

it.each([
  ['0:0:45', '45秒'],
  ['0:12:5', '12分5秒'],
  ['2:0:7', '2时0分7秒'],
  ['0:0:0', '0秒'],
  ['', ''],
  [undefined, ''],
])('formats the duration %s', (duration, text) => expect(durationText(duration)).toBe(text))
