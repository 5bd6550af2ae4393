import type { Browser, Page } from 'playwright-core'
import type { World } from '../backend/records/world'
import { closeAdvertisements, openScreen } from './browser'

/** A measurement of the built app, in a file of `tools/measure/`. */
export interface Measurement {
  /** Number of runs. Their medians are printed. */
  runs: number
  /** `world` has the stand-in's records. */
  run: (browser: Browser, url: string, world: World) => Promise<Figure[]>
}
/** In ms, KB, MB …; lower is better. */
type Figure = [what: string, value: number, aim: number, unit: string]

/** Elements to wait for: selectors by name. */
type Awaited = Record<string, string>

const network = { offline: false, latency: 60, downloadThroughput: 9e6 / 8, uploadThroughput: 9e6 / 8 }

/**
 * Opens a simulated mid-range phone without any cached files. Its processor is 4 times slower than this machine's, and
 * the network has 9 Mbit/s and 60 ms latency.
 *
 *   const phone = await openSlowPhone(browser, { goods: '[data-goods]' })
 *   await phone.page.goto(url)
 *   const time = await phone.seen('goods')
 */
export async function openSlowPhone(browser: Browser, awaited: Awaited = {}, stored = {}) {
  const page = await openScreen(browser, { stored })
  await closeAdvertisements(page)
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await tools.send('Network.enable')
  await tools.send('Network.emulateNetworkConditions', network)
  await page.addInitScript(noteWhenSeen, awaited)

  /** Returns when an element was painted first, in ms since the navigation started. */
  const seen = async (name: string) => {
    const mark = await page.waitForFunction((name) => performance.getEntriesByName(name, 'mark')[0], name)
    return mark.evaluate((found) => found?.startTime ?? NaN)
  }
  return {
    page,
    seen,
    /** Starts to wait for further elements, such as the next video of many. */
    await: (more: Awaited) => page.evaluate(noteWhenSeen, more),
    /** Taps, and returns the time of the tap and of the next paint. */
    async tap(what: string) {
      await page.evaluate(noteTap, what)
      const target = page.locator(what).first()
      // First waits for covering elements to close, such as a late advertisement.
      do {
        await target.tap({ trial: true })
        await page.waitForTimeout(500)
      } while (await target.evaluate(isCovered))
      const { x, y, width, height } = (await target.boundingBox())!
      const finger = { x: x + width / 2, y: y + height / 2 }
      await tools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [finger] })
      // A finger stays for a moment, in which the app does part of the work.
      await page.waitForTimeout(80)
      await tools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
      return { at: await seen('tap'), answered: await seen('answer') }
    },
    close: () => page.context().close(),
  }
}

/**
 * Adds a performance mark when the browser paints an element: text, a picture, or the first frame of a video. It runs
 * in the page, so it cannot use functions from outside.
 */
function noteWhenSeen(awaited: Awaited) {
  new PerformanceObserver((paints) => {
    for (const { identifier, startTime } of paints.getEntries() as (PerformanceEntry & Awaited)[])
      if (identifier && identifier in awaited) performance.mark(identifier, { startTime })
  }).observe({ type: 'element', buffered: true })

  for (const [name, selector] of Object.entries(awaited))
    new MutationObserver((_, observer) => {
      const found = document.querySelector(selector)
      if (!found) return
      observer.disconnect()
      for (const part of [found, ...found.querySelectorAll('*')])
        if (part instanceof HTMLVideoElement)
          part.requestVideoFrameCallback((_, { expectedDisplayTime: startTime }) =>
            performance.mark(name, { startTime }),
          )
        else part.setAttribute('elementtiming', name)
    }).observe(document, { childList: true, subtree: true, attributeFilter: ['class'] })
}

function isCovered(element: Element) {
  const { left, top, width, height } = element.getBoundingClientRect()
  return !element.contains(document.elementFromPoint(left + width / 2, top + height / 2))
}

/**
 * Measures from a tap to the next paint, as reported by the browser. The tapped page may be gone by then, and the
 * event's target with it, so the tap is identified by its time.
 */
function noteTap(what: string) {
  performance.clearMarks('tap')
  performance.clearMarks('answer')
  let tapped: number | undefined
  addEventListener(
    'click',
    ({ target, timeStamp }) => {
      if ((target as Element | null)?.closest(what)) tapped ??= timeStamp
    },
    true,
  )
  new PerformanceObserver((events, observer) => {
    for (const event of events.getEntriesByName('click') as PerformanceEventTiming[]) {
      if (event.startTime !== tapped) continue
      observer.disconnect()
      performance.mark('tap', { startTime: event.startTime })
      performance.mark('answer', { startTime: event.startTime + event.duration })
    }
  }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
}

/** Returns the JavaScript heap size after a garbage collection, in MB. */
export async function weighMemory(page: Page) {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Performance.enable')
  await tools.send('HeapProfiler.collectGarbage')
  const { metrics } = await tools.send('Performance.getMetrics')
  return (metrics.find(({ name }) => name === 'JSHeapUsedSize')?.value ?? NaN) / 1e6
}
