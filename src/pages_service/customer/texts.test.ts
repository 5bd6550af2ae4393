import { expect, it } from 'vitest'
import { formatChatTime, readAnswer, replaceEmojiShortcodes } from './texts'

it.each([
  ['ok :thumbsup: :heart:', 'ok 👍 💖'],
  ['plain', 'plain'],
  [':stuck_out_tongue_closed eyes: :stuck_out_tongue_closed_eyes:', '😛 :stuck_out_tongue_closed_eyes:'],
])('replaces the emoji shortcodes of %s', (text, shown) => expect(replaceEmojiShortcodes(text)).toBe(shown))

it("separates a robot's answer from the suggested questions", () => {
  expect(readAnswer('A\n为您找到相关问题：\n1：甲？\n2：乙')).toEqual({
    answer: 'A',
    questions: [
      { number: '1', text: '甲' },
      { number: '2', text: '乙' },
    ],
  })
})

it.each([
  ['2026-05-20T01:02:03.123', '01:02'],
  [String(Date.parse('2026-05-19T09:00+08:00')), '05月19日 09:00'],
  ['2024-05-06 07:08:09', '2024年05月06日 07:08'],
  ['soon', '时间格式错误'],
])('formats the time %s', (time, shown) =>
  expect(formatChatTime(time, Date.parse('2026-05-20T12:00+08:00'))).toBe(shown),
)
