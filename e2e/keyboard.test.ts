import { expect, it } from 'vitest'
import { walk } from './walk'

it("fills in a form and its sheet with a computer's keyboard", async () => {
  const { page, open, see } = await walk({ as: 'shopper', wide: true })
  const press = (key: string) => page.keyboard.press(key)
  const focused = () => page.evaluate(() => document.activeElement?.getAttribute('aria-label'))
  await open('/pages_other/address/add')
  await page.getByPlaceholder('请输入联系电话').focus()
  await press('Tab')
  expect(await focused()).toMatch(/^省市区/)

  await press('Enter')
  await see('浙江省')
  await page.locator('.page-overlay:focus').waitFor()
  for (let tab = 0; tab < 60; tab++) {
    await press('Tab')
    expect(await page.locator('.page--top .body :focus').count()).toBe(0)
  }
  await press('Escape')
  await page.locator('.page-overlay').waitFor({ state: 'detached' })
  expect(await focused()).toMatch(/^省市区/)

  await press('Enter')
  await page.locator('.page-overlay:focus').waitFor()
  await page.getByRole('tabpanel', { name: '请选择' }).focus()
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter']) await press(key)
  await page.getByRole('menuitemradio', { name: '石家庄市' }).and(page.locator(':focus')).waitFor()
  await press('Space')
  await page.getByRole('menuitemradio', { name: '长安区' }).and(page.locator(':focus')).waitFor()
  await press('Enter')
  await page
    .getByRole('button', { name: '省市区 河北省石家庄市长安区' })
    .and(page.locator(':focus'))
    .waitFor()
})

it("keeps the focused field above a phone's keyboard", async () => {
  const { page, open } = await walk()
  await open('/pages_other/feedBack')
  const field = page.getByPlaceholder('请输入您的手机号')
  await field.tap()
  const { width, height } = page.viewportSize()!
  await page.setViewportSize({ width, height: height - 500 })
  await expect.poll(async () => ((await field.boundingBox())?.y ?? height) < height - 540).toBe(true)
})
