import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { openPaths } from '@/common/api/openPaths'
import { openApp } from '../../../tests/openApp'
import { stubCanvas } from '../../../tests/sign'
import { breakText, layoutPoster } from './layoutPoster'
import type { PosterBox } from './poster'
import { usePoster } from './usePoster'

/** A canvas context in which every character is as wide as it is high. */
function pen() {
  const drawn: [text: string, x: number, y: number][] = []
  let size = 0
  const context = {
    set font(style: string) {
      size = Number(/([\d.]+)px/.exec(style)?.[1])
    },
    measureText: (text: string) => ({ width: [...text].length * size }),
    fillText: (text: string, x: number, y: number) => void drawn.push([text, x, Math.round(y)]),
    beginPath() {},
    moveTo() {},
    arcTo() {},
    closePath() {},
  }
  return { drawn, context: context as unknown as CanvasRenderingContext2D }
}

it('moves the content below a long title down, except for absolutely positioned parts', () => {
  const { context, drawn } = pen()
  const poster = (title: string): PosterBox => ({
    width: 120,
    padding: 10,
    gap: 5,
    align: 'center',
    parts: [
      { text: title, size: 20, lines: 2 },
      {
        row: true,
        gap: 4,
        parts: [
          { text: '甲', size: 10 },
          { text: '乙', size: 10 },
        ],
      },
      { text: '角', size: 10, at: [100, 0] },
    ],
  })
  const short = layoutPoster(context, poster('短'), new Map())
  const long = layoutPoster(context, poster('一二三四五六七八九十十一'), new Map())
  expect([short.height, long.height]).toEqual([67, 95])
  short.draw(0, 0)
  long.draw(0, 0)
  expect(drawn).toEqual([
    ['短', 50, 24],
    ['甲', 10, 50],
    ['乙', 24, 50],
    ['角', 100, 7],
    ['一二三四五', 10, 24],
    ['六七...', 10, 52],
    ['甲', 10, 78],
    ['乙', 24, 78],
    ['角', 100, 7],
  ])
})

it.each([
  ['一二三', 1, ['一二三']],
  ['一二三四五六', 1, ['一...']],
  ['一二三四五六', 2, ['一二三四', '五六']],
  ['一\n二', 3, ['一', '二']],
  ['一二三🍎🍎', 1, ['一...']],
])('breaks "%s" into %i lines at most', (text, most, lines) =>
  expect(breakText(text, most, (line) => [...line].length <= 4)).toEqual(lines),
)

it('reports a failed poster, and requests its code again on retry', async () => {
  const { tap, see, flipSwitch, requests, gone } = await openApp('/pages_goods/detail?id=10001', {
    as: 'shopper',
  })
  const codeRequests = () => requests.filter(({ path }) => path.endsWith(openPaths.content.getShareCode))
  await see('立即购买')
  flipSwitch('断开网络')
  await tap('分享')
  await see('海报生成失败，点击重试')
  await tap('分享海报')
  await see('海报生成失败，请重试')
  flipSwitch('网络恢复正常')
  const before = codeRequests().length
  await tap('海报生成失败，点击重试')
  await gone('生成中')
  expect(codeRequests().slice(before)).toHaveLength(1)
  expect(new URLSearchParams(codeRequests().at(-1)?.body).get('scene')).toBe('id=10001')
})

it('keeps the newest poster when an older one is painted later', async () => {
  stubCanvas()
  const designs: ((design: PosterBox) => void)[] = []
  const scope = effectScope()
  const poster = scope.run(() => usePoster(() => new Promise((done) => void designs.push(done))))!
  const older = poster.paint()
  poster.clear()
  const newer = poster.paint()
  designs[1]!({ parts: [] })
  const newest = await newer
  designs[0]!({ parts: [] })
  await older
  expect(newest).toBeDefined()
  expect(poster.src).toBe(newest)
  scope.stop()
})
