/**
 * Measures the built app as on a middling phone, whose processor is 4 times slower than this one, 9 Mbit/s and 60 ms
 * away from the servers. Prints the medians of several runs, each on a phone that has never seen the app.
 */
import { availableParallelism, loadavg } from 'node:os'
import type { Browser } from 'playwright-core'
import { closeAdvertisements, openBrowser, openScreen } from './browser'
import { serveApp } from './serve'

const runs = 9
const slowNetwork = {
  offline: false,
  latency: 60,
  downloadThroughput: 9e6 / 8,
  uploadThroughput: 9e6 / 8,
}

const { url, close } = await serveApp()
const browser = await openBrowser()
const starts: Awaited<ReturnType<typeof start>>[] = []
for (let run = 0; run < runs; run++) starts.push(await start(browser))
const memory = await openAndClose(browser)
await browser.close()
await close()

const median = (name: keyof (typeof starts)[number]) =>
  starts.map((run) => run[name]).sort((a, b) => a - b)[Math.floor(runs / 2)] ?? NaN
const lines: [what: string, value: number, aim: number, unit: string][] = [
  ['Script until the home tab shows its first goods', median('script'), 110, 'KB'],
  ['Style until then', median('style'), 30, 'KB'],
  ['Time until then', median('goods'), 1100, 'ms'],
  ['From a tap to the next page on the screen', median('tap'), 100, 'ms'],
  ['From a tap to its content', median('content'), 400, 'ms'],
  ['Memory after 50 pages opened and closed', memory.after50, 30, 'MB'],
  ['of which the last 25 have added', memory.after50 - memory.after25, 0.3, 'MB'],
]
for (const [what, value, aim, unit] of lines) {
  const shown = value.toFixed(unit === 'ms' ? 0 : 1).padStart(8)
  console.log(`${value < aim ? '✓' : '✗'} ${what.padEnd(50)}${shown} ${unit}, aim ${aim}`)
}

if ((loadavg()[0] ?? 0) > availableParallelism() / 2)
  console.log('This machine had other work as well: the times are too long.')

/** Opens the home tab and taps the first goods. */
async function start(browser: Browser) {
  const page = await openScreen(browser, {})
  await closeAdvertisements(page)
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await tools.send('Network.enable')
  await tools.send('Network.emulateNetworkConditions', slowNetwork)

  // Marks the moments at which the goods, and the content of the page behind them, have been painted.
  await page.addInitScript(() => {
    const awaited = {
      goods: '[data-goods]',
      content: '.page + .page .content > :not(.waiting)',
    }
    for (const [mark, what] of Object.entries(awaited))
      new MutationObserver((_, observer) => {
        if (!document.querySelector(what)) return
        observer.disconnect()
        // A message comes right after the frame; a timer would wait for the page's own.
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = () => performance.mark(mark)
        requestAnimationFrame(() => port2.postMessage(undefined))
      }).observe(document, { childList: true, subtree: true })
    // The next page is there in the first frame after the tap. The browser tells when it has shown that.
    new PerformanceObserver((taps) => {
      const tap = taps.getEntriesByName('click')[0]
      if (!tap || !document.querySelector('.page + .page')) return
      performance.mark('tap', { startTime: tap.startTime })
      performance.mark('next', { startTime: tap.startTime + tap.duration })
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
  })
  await page.goto(`${url}/pages/home`)
  await page.waitForFunction(() => performance.getEntriesByName('goods').length)
  await page.waitForLoadState('networkidle')
  await page.locator('[data-goods]').first().tap()
  await page.waitForFunction(() =>
    ['next', 'content'].every((mark) => performance.getEntriesByName(mark).length),
  )

  const { marks, files } = await page.evaluate(() => ({
    marks: Object.fromEntries(
      performance.getEntriesByType('mark').map((mark) => [mark.name, mark.startTime]),
    ),
    files: performance.getEntriesByType('resource').map((file) => file.toJSON() as PerformanceResourceTiming),
  }))
  await page.context().close()
  const { goods = NaN, tap = NaN, next = NaN, content = NaN } = marks
  const weigh = (ending: string) =>
    files
      .filter(({ name, responseEnd }) => name.endsWith(ending) && responseEnd < goods)
      .reduce((sum, file) => sum + file.encodedBodySize / 1000, 0)
  return { goods, tap: next - tap, content: content - tap, script: weigh('.js'), style: weigh('.css') }
}

/** Opens and closes the first goods 50 times, and weighs what stays in memory. */
async function openAndClose(browser: Browser) {
  const page = await openScreen(browser, {})
  await closeAdvertisements(page)
  const tools = await page.context().newCDPSession(page)
  await tools.send('Performance.enable')
  await page.goto(`${url}/pages/home`)

  const after = async (times: number) => {
    for (let time = 0; time < times; time++) {
      await page.locator('[data-goods]').first().tap()
      await page.locator('.page + .page').waitFor()
      await page.waitForTimeout(400)
      await page.evaluate(() => history.back())
      await page.locator('.page + .page').waitFor({ state: 'detached' })
    }
    await tools.send('HeapProfiler.collectGarbage')
    const { metrics } = await tools.send('Performance.getMetrics')
    return (metrics.find(({ name }) => name === 'JSHeapUsedSize')?.value ?? NaN) / 1e6
  }
  const after25 = await after(25)
  return { after25, after50: await after(25) }
}
