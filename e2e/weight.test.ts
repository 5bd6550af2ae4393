import { expect, it } from 'vitest'
import { walk } from './walk'

/** Limits until the page is shown: number of files, and compressed KB of scripts and styles. */
const limits = [
  { address: '/pages/home', files: 10, script: 100, style: 10 },
  { address: '/pages_goods/detail?id=10001', files: 10, script: 155, style: 15 },
  { address: '/pages_live_app/live_list', files: 10, script: 155, style: 15 },
  { address: '/pages_other/shop?shopId=501', files: 10, script: 155, style: 15 },
  { address: '/pages/index', files: 12, script: 160, style: 15 },
]

it('loads little for the home tab, for shared links and for other tabs', async () => {
  const { join } = await walk()
  for (const { address, ...limit } of limits) {
    const { open, at, page } = await join('shopper')
    await open(address)
    await page.locator('.page--top .content > *').first().waitFor()
    await page.waitForLoadState('networkidle')
    await at(address)

    const files = await page.evaluate(() =>
      performance
        .getEntriesByType('resource')
        // Later, the app prefetches pages that may be opened next.
        .filter(({ startTime }) => startTime < 3000)
        .map((file) => file.toJSON() as PerformanceResourceTiming),
    )
    const [script, style] = ['.js', '.css'].map((ending) =>
      files.filter(({ name }) => name.endsWith(ending)).map(({ encodedBodySize }) => encodedBodySize / 1000),
    ) as [number[], number[]]
    const sum = (sizes: number[]) => sizes.reduce((total, size) => total + size, 0)
    const weight = { files: script.length + style.length, script: sum(script), style: sum(style) }
    for (const [what, most] of Object.entries(limit) as [keyof typeof limit, number][])
      expect.soft(weight[what], `${what} of ${address}`).toBeLessThanOrEqual(most)
  }
})
