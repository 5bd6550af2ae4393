import type { Browser, Page } from 'playwright-core'
import type { World } from '../backend/records/world'
import { closeAdvertisements, openScreen } from './browser'

/** Measures the built app, in a file of `tools/measure/`. */
export interface Measurement {
  /** How often: the medians are told. */
  runs: number
  /** `world` has the stand-in's records. */
  run: (browser: Browser, url: string, world: World) => Promise<Figure[]>
}
/** In ms, KB, MB …; the less, the better. */
type Figure = [what: string, value: number, aim: number, unit: string]

/** What a person waits to see: names, each with the selector of what is painted then. */
type Awaited = Record<string, string>

const network = { offline: false, latency: 60, downloadThroughput: 9e6 / 8, uploadThroughput: 9e6 / 8 }

/**
 * A middling phone that has never seen the app: its processor is 4 times slower than this one, and the servers are
 * 9 Mbit/s and 60 ms away.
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

  /** When something was on the screen first: in ms since the page was asked for. */
  const seen = async (name: string) => {
    const mark = await page.waitForFunction((name) => performance.getEntriesByName(name, 'mark')[0], name)
    return mark.evaluate((found) => found?.startTime ?? NaN)
  }
  return {
    page,
    seen,
    /** Waits for something that only comes later, such as the next video of many. */
    await: (more: Awaited) => page.evaluate(noteWhenSeen, more),
    /** Taps, and gives when the finger left the screen, and when the screen answered. */
    async tap(what: string) {
      await page.evaluate(noteTap, what)
      const target = page.locator(what).first()
      // Whatever lies over it goes first, such as an advertisement that may still be on its way.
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
 * Marks the moments at which the browser has painted what is awaited: words, a picture, or the first frame of a video.
 * It runs in the page, to which no named function within it can go along.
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
 * The browser tells itself when it has painted what a tap has changed. By then the page that was tapped may be gone, and
 * with it the event's target: the tap is known again by its time.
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

/** What the app's code keeps in memory, in MB. */
export async function weighMemory(page: Page) {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Performance.enable')
  await tools.send('HeapProfiler.collectGarbage')
  const { metrics } = await tools.send('Performance.getMetrics')
  return (metrics.find(({ name }) => name === 'JSHeapUsedSize')?.value ?? NaN) / 1e6
}
