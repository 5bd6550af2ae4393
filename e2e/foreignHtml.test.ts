import { expect, it } from 'vitest'
import { walk } from './walk'

const attack = (name: string) => `window.attacked='${name}'`
const richText = `<h2 onclick="${attack('click')}">活动规则</h2><script>${attack('script')}</script>
  <img src="data:," onerror="${attack('picture')}"><svg onload="${attack('drawing')}"></svg>
  <style>.page-header{display:none}</style><a href="javascript:${attack('link')}">点我</a>
  <div style="position:fixed;inset:0 0 auto;height:50px;z-index:9999">盖住标题栏</div>`

it('lets nothing in a served text act or lie over the page', async () => {
  const { page, open, see, tap, at } = await walk()
  await page.addInitScript((text) => localStorage.setItem('mall.richText', JSON.stringify(text)), richText)
  await open('/pages_goods/ownPage')
  await tap('活动规则')
  await tap('点我')
  await see('打开链接失败')
  expect(await page.evaluate(() => 'attacked' in window)).toBe(false)
  await tap('首页')
  await at('/pages/home')
})

it('shows a web page in a frame that cannot reach the app', async () => {
  const { page, open } = await walk()
  await page.route('https://example.com/**', (route) =>
    route.fulfill({
      contentType: 'text/html;charset=utf-8',
      body: `<p id="answer"></p><script>
        try { answer.textContent = '见到' + top.localStorage.length } catch { answer.textContent = '进不去' }
      </script>`,
    }),
  )
  await open(`/pages_other/AllwebView/AllwebView?url=${encodeURIComponent('https://example.com/?a=1')}`)
  await page.frameLocator('iframe').getByText('进不去').waitFor()
})
