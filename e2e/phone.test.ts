import { expect, it } from 'vitest'
import { walk } from './walk'

/** What the app asks of the phone while it starts, and what the phone answers. */
const phone = `
  const answers = {
    App: { getInfo: { version: '4.2.35', build: '943' } },
    Badge: { clear: {} },
    Clipboard: { read: { value: '' } },
    PushNotifications: { checkPermissions: { receive: 'granted' }, register: {}, addListener: {} },
    ScreenOrientation: { lock: {} },
    SplashScreen: { hide: {} },
    StatusBar: { setStyle: {}, getInfo: { height: 31 } },
  }
  window.CapacitorCustomPlatform = { name: 'phone' }
  window.Capacitor = {
    PluginHeaders: Object.entries(answers).map(([name, methods]) => ({
      name,
      methods: Object.keys(methods).map((method) => ({ name: method, rtype: 'promise' })),
    })),
    async nativePromise(plugin, method, { style } = {}) {
      if (style) document.documentElement.dataset.clock = style
      return answers[plugin][method]
    },
  }
`

it('gives the clock the colour of the words below it', async () => {
  const { page, open } = await walk()
  await page.addInitScript(phone)
  const clock = (ground: 'LIGHT' | 'DARK') => page.locator(`[data-clock="${ground}"]`).waitFor()
  await open('/pages_news/goodsList')
  await clock('DARK')
  await open('/pages_other/address/manage')
  await clock('LIGHT')
})

it('keeps clear of the clock where the web view knows only of notches', async () => {
  const { page, open } = await walk()
  await page.addInitScript(phone)
  await open('/pages_login/index')
  const header = page.locator('.page--top .page-header')
  await expect.poll(async () => (await header.boundingBox())?.height).toBe(44 + 31)
})
