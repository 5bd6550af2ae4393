/*
 * Times a plain page first and then the app, so that the start can also be judged relative to the
 * machine's speed. The same phone then taps the first goods and waits for an image in the page
 * that follows. Its resource timings are read before it closes, and are later cut off at the
 * moment the goods appeared.
 */
import { openSlowPhone, type Measurement } from '../slowPhone'

/** Measures from the start of the app to the first goods, and from a tap to a goods page. */
export const measurement: Measurement = {
  runs: 9,
  async run(browser, url) {
    const bare = await openSlowPhone(browser, { words: 'h3' })
    await bare.page.goto(`${url}/outdated.html`)
    const bareTime = await bare.seen('words')
    await bare.close()

    const phone = await openSlowPhone(browser, {
      goods: '[data-goods]',
      content: '.page + .page img',
    })
    await phone.page.goto(`${url}/pages/home`)
    const goods = await phone.seen('goods')
    // Lets the requests of the start finish, so that they don't compete with those after the tap.
    await phone.page.waitForLoadState('networkidle')
    const tap = await phone.tap('[data-goods]')
    const content = await phone.seen('content')
    const files = await phone.page.evaluate(() =>
      performance.getEntriesByType('resource').map((file) => file.toJSON() as PerformanceResourceTiming),
    )
    await phone.close()

    // Sums the encoded, usually compressed, sizes in units of 1000 bytes. With goods at 900 ms, a
    // script that finished at 950 ms is left out.
    const weigh = (ending: string) =>
      files
        .filter(({ name, responseEnd }) => name.endsWith(ending) && responseEnd < goods)
        .reduce((sum, file) => sum + file.encodedBodySize / 1000, 0)
    return [
      ['Script until the home tab shows its first goods', weigh('.js'), 100, 'KB'],
      ['CSS until then', weigh('.css'), 10, 'KB'],
      ['Time until then', goods, 1100, 'ms'],
      // Relative to the current speed of this machine.
      ['The same, relative to a page without code', goods / bareTime, 2.2, ''],
      ['From a tap to the next page on the screen', tap.answered - tap.at, 100, 'ms'],
      ['From a tap to its content', content - tap.at, 400, 'ms'],
    ]
  },
}
