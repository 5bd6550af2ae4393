import { it } from 'vitest'
import { walk } from './walk'

it('begins with slides and leads to the home tab', async () => {
  const { open, tap, at, see } = await walk()
  await open('/')
  await at('/pages/guideAd')
  await tap('跳过')
  await at('/pages/home')
  await see('首页')
})

it('says why it cannot start where nothing can be stored', async () => {
  const { open, page } = await walk()
  await page.addInitScript(() =>
    Object.defineProperty(window, 'localStorage', {
      get() {
        throw new DOMException('Access is denied for this document.', 'SecurityError')
      },
    }),
  )
  await open('/')
  await page.getByText('浏览器不允许本应用保存数据').waitFor()
})
