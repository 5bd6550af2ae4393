import { expect, it } from 'vitest'
import type { Road } from '../../tools/mishaps/road'
import { fine, judge } from '../../tools/mishaps/walk'
import { luck, walkWith } from './luck'

/**
 * `npm run luck` plays all bad luck on all roads, which takes minutes; `npm run luck -- -t 'checkout|recharge'` on these
 * alone. On every run of the tests it is the worst, mostly where money moves.
 */
const isAll = import.meta.env.MODE === 'luck'
const worst: (keyof typeof luck)[] = [
  'its answer gets lost, and all sign-ins end',
  'the app is loaded anew meanwhile',
]
const often = [
  ...['checkout', 'recharge', 'bill'],
  ...['withdrawal', 'liveWithdrawal', 'mealIncome', 'marketTransfer', 'pickUp', 'couponSharing'],
  ...['clipComment', 'evaluation', 'newAddress', 'specification'],
]

/** Videos can only be made in a browser. */
const files = import.meta.glob<Road>(['/src/**/*.road.ts', '!**/publish.road.ts'], { import: 'default' })
const roads = Object.entries(files)
  .map(([file, load]) => ({ name: file.replace(/.*\/|\.road\.ts/g, ''), load }))
  .filter(({ name }) => isAll || often.includes(name))

it.each(roads)(
  '$name is done once, whatever happens',
  async ({ load }) => {
    const road = await load()
    const usual = await walkWith(road)
    expect(usual.through ? usual.made.length : 0, usual.story.join(' → ')).toBeGreaterThan(0)
    const faults: string[] = []
    for (const [turn, { what, hasDone }] of usual.asked.entries()) {
      if (!hasDone) continue
      for (const kind of isAll ? (Object.keys(luck) as typeof worst) : worst) {
        const walk = await walkWith(road, { turn, luck: luck[kind] })
        const verdict = judge(walk, usual)
        if (!verdict.startsWith(fine))
          faults.push(`${what}, ${kind}: ${verdict}\n  ${walk.story.join(' → ')}`)
      }
    }
    expect(faults.join('\n\n')).toBe('')
  },
  600_000,
)
