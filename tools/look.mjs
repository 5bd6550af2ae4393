/**
 * Saves a picture of a page at phone size:
 *
 *   npm run look -- /pages/home --as shopper --tap 我的 --to pictures/mine.png
 *
 * --as NAME     signs in as one of the stand-in's people (the page /switches lists them)
 * --tap TEXT    taps what reads TEXT; may be given several times, in order
 * --fill A=B    writes B into the field whose label or placeholder reads A; in order with the taps
 * --scroll PX   scrolls the page down; in order too
 * --wait MS     waits; in order too (a picture is taken 800 ms after the last step anyway)
 * --shot FILE   saves a picture between two steps
 * --to FILE     where the picture goes (pictures/look.png)
 * --wide        in a desktop window
 * --url URL     looks at a running app instead of starting one
 *
 * What the page logs as an error is printed.
 */
import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import { createServer } from 'vite'
import { openBrowser, phone } from './browser.mjs'

const words = process.argv.slice(2)
const options = { to: 'pictures/look.png' }
const steps = []
let address = '/pages/home'
while (words.length) {
  const word = words.shift()
  if (!word.startsWith('--')) address = word
  else if (word === '--wide') options.wide = true
  else if (['--as', '--to', '--url'].includes(word)) options[word.slice(2)] = words.shift()
  else steps.push([word.slice(2), words.shift()])
}

const server = options.url
  ? undefined
  : await createServer({ server: { port: 0, hmr: false, watch: null }, logLevel: 'warn' })
await server?.listen()
const url = options.url ?? server.resolvedUrls.local[0].replace(/\/$/, '')

const browser = await openBrowser()
const context = await browser.newContext(
  options.wide ? { viewport: { width: 1280, height: 860 }, locale: 'zh-CN' } : phone,
)
const page = await context.newPage()
page.on(
  'console',
  (message) =>
    ['error', 'warning'].includes(message.type()) && console.log(`[${message.type()}]`, message.text()),
)
page.on('pageerror', (error) => console.log('[error]', error.message))

const stored = { privacy_agreed: true }
if (options.as) Object.assign(stored, await (await fetch(`${url}/switches/people/${options.as}`)).json())
await context.addInitScript((values) => {
  if (sessionStorage.getItem('looked')) return
  sessionStorage.setItem('looked', '1')
  for (const [key, value] of Object.entries(values))
    localStorage.setItem(`mall.${key}`, JSON.stringify(value))
}, stored)

const settle = () => page.waitForLoadState('networkidle', { timeout: 10_000 }).catch(() => {})
const shoot = async (path) => {
  await settle()
  await page.waitForTimeout(800)
  mkdirSync(dirname(path), { recursive: true })
  await page.screenshot({ path })
  console.log(path)
}
/** The page on top: those below it and closing ones are inert. */
const top = page.locator('.phone')

const act = {
  tap: async (text) => {
    const target = top
      .locator(`section:not([inert]), .feedback`)
      .getByText(text)
      .or(top.locator('section:not([inert])').getByLabel(text))
      .filter({ visible: true })
    await target.first().click({ timeout: 8000 })
  },
  fill: async (pair) => {
    const [name, ...value] = pair.split('=')
    const field = top.locator('section:not([inert])')
    await field.getByPlaceholder(name).or(field.getByLabel(name)).first().fill(value.join('='))
  },
  scroll: async (distance) => {
    await page
      .locator('section:not([inert]) > .scroller')
      .evaluate((element, by) => element.scrollBy(0, by), Number(distance))
  },
  wait: (time) => page.waitForTimeout(Number(time)),
  shot: shoot,
}

try {
  await page.goto(url + address)
  await settle()
  for (const [kind, value] of steps) {
    if (!act[kind]) throw new Error(`There is no step --${kind}`)
    await act[kind](value)
    await page.waitForTimeout(400)
  }
} catch (error) {
  console.log('[stopped]', error.message.split('\n')[0])
} finally {
  await shoot(options.to)
  await browser.close()
  await server?.close()
}
process.exit()
