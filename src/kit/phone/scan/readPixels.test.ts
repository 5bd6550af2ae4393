import { encode } from 'uqr'
import { expect, it } from 'vitest'
import { readPixels } from './readPixels'

/** Widths of the bars on a parcel's label and of the gaps between them. */
const label =
  '211214213113132311123221221231123122123122123221223211221132221231213212223112312131311222321122411131' +
  '2331112'

const bars = [...label].flatMap((width, index) => Array<boolean>(Number(width)).fill(index % 2 === 0))

it.each([
  ['SF1400123456789', Array.from({ length: 60 }, () => bars)],
  ['https://mall.example/?id=7', encode('https://mall.example/?id=7').data],
  [undefined, [[false]]],
])('reads %s', (text, rows) => {
  // Each module of a code is 3 px wide, with a white margin.
  const [width, height] = [rows[0]!.length * 3 + 60, rows.length * 3 + 60]
  const data = new Uint8ClampedArray(width * height * 4).map((_, index) => {
    const [x, y] = [(index >> 2) % width, Math.floor((index >> 2) / width)]
    return rows[Math.floor(y / 3) - 10]?.[Math.floor(x / 3) - 10] ? 0 : 255
  })
  expect(readPixels({ data, width, height })).toBe(text)
})
