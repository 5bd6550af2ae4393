/**
 * Measures the built app on a simulated mid-range phone, and prints the medians of several runs:
 *
 *   npm run measure                            all files in tools/measure/
 *   npm run measure -- home                    only tools/measure/home.ts
 *   npm run measure -- home --beside FOLDER    another build too, in alternating runs for a fair comparison
 */
import { readdirSync } from 'node:fs'
import { availableParallelism, loadavg } from 'node:os'
import { parseArgs } from 'node:util'
import { openBrowser } from './browser'
import { serveApp } from './serve'
import type { Measurement } from './slowPhone'

const { values, positionals: named } = parseArgs({
  options: { beside: { type: 'string' } },
  allowPositionals: true,
})
const all = readdirSync(new URL('measure', import.meta.url)).map((file) => file.replace('.ts', ''))
const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN

const apps = [await serveApp(), ...(values.beside ? [await serveApp(0, values.beside)] : [])]
const browser = await openBrowser()
for (const file of named.length ? named : all) {
  const { measurement } = (await import(`./measure/${file}.ts`)) as { measurement: Measurement }
  const results = apps.map((): Awaited<ReturnType<Measurement['run']>>[] => [])
  for (let run = 0; run < measurement.runs; run++)
    for (const [index, { url, world }] of apps.entries())
      results[index]?.push(await measurement.run(browser, url, world))

  results[0]?.[0]?.forEach(([what, , aim, unit], row) => {
    const medians = results.map((runs) => median(runs.map((figures) => figures[row]?.[1] ?? NaN)))
    const shown = medians.map((value) => value.toFixed(unit === 'ms' ? 0 : 1).padStart(8)).join('')
    console.log(`${medians[0]! < aim ? '✓' : '✗'} ${what.padEnd(50)}${shown} ${unit}, aim ${aim}`)
  })
}
await browser.close()
await Promise.all(apps.map(({ close }) => close()))

if ((loadavg()[0] ?? 0) > availableParallelism() / 2)
  console.log('This machine had other work as well: the times are too long.')
