import { expect, it } from 'vitest'
import { walk } from './walk'

it('supports a mouse for dragging, opening, paging and closing pictures', async () => {
  const { page, open, see, tap, settled, backend } = await walk({ wide: true })
  const { width, height } = page.viewportSize()!
  const drag = async (distance: number) => {
    await settled()
    await page.mouse.move((width - distance) / 2, height / 3)
    await page.mouse.down()
    await page.mouse.move((width + distance) / 2, height / 3, { steps: 8 })
    await page.mouse.up()
  }
  await open(`/pages_goods/detail?id=${backend.goods.named('赣南脐橙')?.id}`)
  await see('1/4')
  await drag(-100)
  await see('2/4')
  await tap('查看图片2')
  await see('2 / 4')
  // Past the middle, so that even a slow drag turns the page.
  await drag(-300)
  await see('3 / 4')
  await page.mouse.click(width / 2, height / 2)
  await page.locator('.van-image-preview').waitFor({ state: 'hidden' })
  expect(await page.locator('.counter').textContent()).toBe('2/4')
})
