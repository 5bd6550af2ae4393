/**
 * Injects faults into the risky steps of journeys through the built app, and prints the results:
 *
 *   npm run faults:browser -- counter checkout
 *
 *   --only WORDS      only the faults with these words in their name
 *   --at-once COUNT   number of walks at the same time (3)
 *
 * A journey is a file `NAME.journey.ts` beside its pages. Without a name, all journeys run. A fault counts as a failure
 * when the result is duplicated, missing or different from a walk without faults, or when the user is stuck.
 */
import { readdirSync } from 'node:fs'
import { basename } from 'node:path'
import { parseArgs } from 'node:util'
import { openBrowser } from './browser'
import { walkJourney } from './journeys/browserPhone'
import { browserFaults } from './journeys/browserFaults'
import { labelOf, type Journey } from './journeys/journey'
import { fine, judge } from './journeys/walk'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { only: { type: 'string', default: '' }, 'at-once': { type: 'string', default: '3' } },
})
const source = new URL('../src/', import.meta.url)
const files = readdirSync(source, { recursive: true, encoding: 'utf8' }).filter((file) =>
  file.endsWith('.journey.ts'),
)
const nameOf = (file: string) => basename(file, '.journey.ts')
const unknown = positionals.filter((name) => !files.some((file) => nameOf(file) === name))
if (unknown.length)
  throw new Error(`No journey is called ${unknown}. There are ${files.map(nameOf).join(', ')}`)

const wanted = Object.entries(browserFaults).filter(([name]) => name.includes(values.only))
const browser = await openBrowser()
let isSound = true
for (const file of files) {
  if (positionals.length && !positionals.includes(nameOf(file))) continue
  const { default: journey } = (await import(new URL(file, source).href)) as { default: Journey }
  if (!(await tryFaults(nameOf(file), journey))) isSound = false
}
await browser.close()
process.exit(isSound ? 0 : 1)

async function tryFaults(journeyName: string, journey: Journey) {
  const usual = await walkJourney(browser, journey)
  if (!usual.isFinished || !usual.made.length) {
    console.log(`\n${journeyName}: not finished, even without a fault\n  ${usual.story.join(' → ')}`)
    return false
  }
  const risky = journey.steps.filter((step) => step.risky)
  const rows = wanted.map(([name, fault]) => ({ name, fault, verdicts: risky.map(() => '') }))
  const queue = rows.flatMap((row) => risky.map((step, place) => ({ ...row, step, place })))
  const stories: string[] = []
  const walkers = Array.from({ length: Number(values['at-once']) }, async () => {
    for (let next = queue.shift(); next; next = queue.shift()) {
      const walk = await walkJourney(browser, journey, next)
      const verdict = (next.verdicts[next.place] = judge(walk, usual))
      if (!verdict.startsWith(fine))
        stories.push(`${next.name}, ${labelOf(next.step)}: ${verdict}\n  ${walk.story.join(' → ')}`)
    }
  })
  await Promise.all(walkers)

  const heads = risky.map(labelOf)
  console.log(
    `\n${table([[journeyName, ...heads], ...rows.map(({ name, verdicts }) => [name, ...verdicts])])}`,
  )
  for (const story of stories) console.log(`\n${story}`)
  return rows.every(({ verdicts }) => verdicts.every((verdict) => verdict.startsWith(fine)))
}

function table(rows: string[][]) {
  // Chinese characters are two columns wide.
  const widthOf = (text: string) => text.replace(/[\u2e80-\uffff]/g, '  ').length
  const widths = rows[0]!.map((_, column) => Math.max(...rows.map((row) => widthOf(row[column]!))))
  const line = (row: string[]) => row.map((cell, at) => cell + ' '.repeat(widths[at]! - widthOf(cell) + 2))
  return rows.map((row) => line(row).join('').trimEnd()).join('\n')
}
