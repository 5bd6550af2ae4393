import sharp from 'sharp'
import { expect, it } from 'vitest'
import { flipSwitch } from '../backend/switches/page'
import { readPixels } from '../src/kit/phone/scan/readPixels'
import { walk } from './walk'

it.each([
  ['海报用小程序码', '烟台红富士苹果 脆甜多汁'],
  ['海报用网页二维码', '烟台红富士苹果 脆甜多汁'],
])('saves a poster whose code leads to the goods (%s)', async (choice, name) => {
  const { backend, page, open, tap, see } = await walk({ as: 'shopper' })
  flipSwitch(backend, choice)
  const goods = backend.goods.named(name)
  await open(`/pages_goods/detail?id=${goods?.id}`)
  await tap('分享')
  // The poster is still being drawn.
  const [download] = await Promise.all([page.waitForEvent('download'), tap('分享海报')])
  await see('已保存到相册')

  // The size at which the app's own scanner reads pictures.
  const { data, info } = await sharp(await download.path())
    .resize({ height: 800 })
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true })
  const address = readPixels({ ...info, data: new Uint8ClampedArray(data) })!

  expect(new URL(address).origin).toBe(new URL(page.url()).origin)
  await page.goto(address)
  await see(name)
  await see('立即购买')
})
