import { expect, it } from 'vitest'
import { walk } from './walk'

it('plays one video at a time, and none on a covered page', async () => {
  const { open, tap, at, back, page } = await walk()
  const playing = () =>
    page
      .locator('video')
      .evaluateAll((videos) =>
        (videos as HTMLVideoElement[])
          .filter(({ paused }) => !paused)
          .map((video) => video.parentElement?.className),
      )
  const plays = (where: string[]) => expect.poll(playing).toEqual(where)

  await open('/pages_goods/detail?id=10001')
  await plays(['video-floating-window'])
  await page.locator('.banner-video').scrollIntoViewIfNeeded()
  await plays(['banner-video'])
  await tap('暂停')
  await plays(['video-floating-window'])
  await tap('观看视频')
  await at('/pages_goods_video/single_video')
  await plays(['feed-slide'])
  await back()
  await plays(['video-floating-window'])
})

it('leaves full screen on a back press, and stays on the page', async () => {
  const { open, tap, at, back, page } = await walk()
  const covers = () => page.evaluate(() => Boolean(document.fullscreenElement))
  await open('/pages/subPackage/home/bestCountryside')
  await tap('全屏')
  await expect.poll(covers).toBe(true)
  await back()
  await expect.poll(covers).toBe(false)
  await at('/pages/subPackage/home/bestCountryside')
})
