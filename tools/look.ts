/**
 * Saves a screenshot of a page at phone size:
 *
 *   npm run look -- /pages/home --as shopper --tap 我的 --to pictures/mine.png
 *
 *   --as NAME     signs in as a stand-in user (listed on the page /switches)
 *   --store A=B   stores the JSON value B under the key A first; repeatable
 *   --tap TEXT    taps the element with this text, or one that matches a pattern like /^管理$/; repeatable, in order
 *   --fill A=B    fills B into the field with the label or placeholder A; in order with the taps
 *   --scroll PX   scrolls the page down; in order too
 *   --wait MS     waits; in order too (each screenshot waits 800 ms anyway)
 *   --shot FILE   saves a screenshot between two steps
 *   --to FILE     file of the final screenshot (pictures/look.png)
 *   --small       uses a phone of 360 × 640
 *   --wide        uses a desktop window
 *   --url URL     uses a running app instead of starting one
 *
 * Errors and warnings of the page are printed.
 */
import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import { createServer } from 'vite'
import { followRequests, onScreen, openBrowser, openScreen } from './browser'

const options: Record<string, string | undefined> = {}
const stored: Record<string, unknown> = {}
/** Splits "A=B". */
const pairOf = (text = '') => {
  const [name = '', ...value] = text.split('=')
  return [name, value.join('=')] as const
}
const steps: [kind: string, value: string][] = []
let address = '/pages/home'
const words = process.argv.slice(2)
for (let word = words.shift(); word !== undefined; word = words.shift()) {
  const name = word.slice(2)
  if (!word.startsWith('--')) address = word
  else if (['small', 'wide'].includes(name)) options[name] = 'yes'
  else if (['as', 'to', 'url'].includes(name)) options[name] = words.shift()
  else if (name === 'store') {
    const [key, value] = pairOf(words.shift())
    stored[key] = JSON.parse(value)
  } else steps.push([name, words.shift() ?? ''])
}

const server = options.url
  ? undefined
  : await createServer({ server: { port: 0, hmr: false, watch: null }, logLevel: 'warn' })
await server?.listen()
const url = (options.url ?? server?.resolvedUrls?.local[0] ?? '').replace(/\/$/, '')

const signIn = options.as && (await fetch(`${url}/switches/people/${options.as}`))
if (signIn && !signIn.ok) throw new Error(`There is no stand-in user called ${options.as}`)

const browser = await openBrowser()
const page = await openScreen(browser, {
  wide: Boolean(options.wide),
  stored: { ...(signIn && ((await signIn.json()) as object)), ...stored },
})
if (options.small) await page.setViewportSize({ width: 360, height: 640 })
page.on('console', (message) => {
  if (['error', 'warning'].includes(message.type())) console.log(`[${message.type()}]`, message.text())
})
page.on('pageerror', (error) => console.log('[error]', error.message))

const settle = followRequests(page)
async function shoot(path: string) {
  await settle()
  await page.waitForTimeout(800)
  mkdirSync(dirname(path), { recursive: true })
  await page.screenshot({ path })
  console.log(path)
}

const { find, field, scroller } = onScreen(page)
const patternOf = (text: string) => (/^\/.+\/$/.test(text) ? new RegExp(text.slice(1, -1)) : text)
const act: Record<string, (value: string) => Promise<unknown>> = {
  tap: (text) => find(patternOf(text)).click({ timeout: 8000 }),
  fill: (pair) => {
    const [name, value] = pairOf(pair)
    return field(name).fill(value)
  },
  scroll: (distance) => scroller.evaluate((element, by) => element.scrollBy(0, by), Number(distance)),
  wait: (time) => page.waitForTimeout(Number(time)),
  shot: shoot,
}

try {
  await page.goto(url + address)
  await settle()
  for (const [kind, value] of steps) {
    const step = act[kind]
    if (!step) throw new Error(`There is no step --${kind}`)
    await step(value)
    await page.waitForTimeout(400)
  }
} catch (error) {
  console.log('[stopped]', String(error).split('\n')[0])
} finally {
  await shoot(options.to ?? 'pictures/look.png')
  await browser.close()
  await server?.close()
}
process.exit()
