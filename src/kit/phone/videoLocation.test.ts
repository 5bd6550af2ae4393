import { expect, it } from 'vitest'
import { withoutLocation } from './videoLocation'

const box = (name: string, content: string) =>
  `\0\0\0${String.fromCharCode(8 + content.length)}${name}${content}`

it.each([
  ['Android', box('udta', box('\xa9xyz', '\0\x12\x15\xc7+31.2304+121.4737/')), /\+31|\+121/],
  ['an iPhone', box('ilst', '\0\0\0\x01+31.2304-121.4737+004.012/'), /\+31|-121|004/],
  [
    "an iPhone's MP4 export",
    box('loci', '\0\0\0\0\x55\xc4\0\0\0\x79\x79\x44\0\x1f\x3a\xfb\0\0\0\0earth\0\0'),
    /yyD|:\xfb/,
  ],
])('removes the location that %s writes into a video', async (_, metadata, location) => {
  const start = `${box('ftyp', 'isom')}\0\0\0\x01mdat\0\0\0\0\0\0\0\x14\xff\xd8\xff\xe0`
  const content = start + box('moov', box('trak', 'x') + metadata) + box('free', '')
  const video = new Blob([Uint8Array.from(content, (letter) => letter.charCodeAt(0))], { type: 'video/mp4' })
  const sent = await withoutLocation(video)
  const bytes = new Uint8Array(await sent.arrayBuffer())
  const text = String.fromCharCode(...bytes)
  expect(content).toMatch(location)
  expect(text).not.toMatch(location)
  expect([sent.type, text.length]).toEqual([video.type, content.length])
  expect(text.slice(0, start.length)).toBe(start)
  expect(text).toContain(box('free', ''))
})
