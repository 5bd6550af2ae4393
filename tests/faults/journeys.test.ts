import { expect, it } from 'vitest'
import type { Journey } from '../../tools/journeys/journey'
import { fine, judge } from '../../tools/journeys/walk'
import { requestFaults, walkWithFault } from './requestFaults'

/**
 * `npm run faults` plays all bad luck on all journeys, which takes minutes; `npm run faults -- -t 'checkout|recharge'` on these
 * alone. On every run of the tests it is the worst, mostly where money moves.
 */
const isAll = import.meta.env.MODE === 'faults'
const worstFaults: (keyof typeof requestFaults)[] = [
  'its answer gets lost, and all sign-ins end',
  'the app is loaded anew meanwhile',
]
const alwaysWalked = [
  ...['checkout', 'recharge', 'bill'],
  ...['withdrawal', 'liveWithdrawal', 'mealIncome', 'marketTransfer', 'pickUp', 'couponSharing'],
  ...['clipComment', 'evaluation', 'newAddress', 'specification'],
]

/** Videos can only be made in a browser. */
const files = import.meta.glob<Journey>(['/src/**/*.journey.ts', '!**/publish.journey.ts'], {
  import: 'default',
})
const journeys = Object.entries(files)
  .map(([file, load]) => ({ name: file.replace(/.*\/|\.journey\.ts/g, ''), load }))
  .filter(({ name }) => isAll || alwaysWalked.includes(name))

it.each(journeys)(
  '$name is done once, whatever happens',
  async ({ load }) => {
    const journey = await load()
    const usual = await walkWithFault(journey)
    expect(usual.through ? usual.made.length : 0, usual.story.join(' → ')).toBeGreaterThan(0)
    const faults: string[] = []
    for (const [turn, { what, hasDone }] of usual.asked.entries()) {
      if (!hasDone) continue
      for (const kind of isAll ? (Object.keys(requestFaults) as typeof worstFaults) : worstFaults) {
        const walk = await walkWithFault(journey, { turn, luck: requestFaults[kind] })
        const verdict = judge(walk, usual)
        if (!verdict.startsWith(fine))
          faults.push(`${what}, ${kind}: ${verdict}\n  ${walk.story.join(' → ')}`)
      }
    }
    expect(faults.join('\n\n')).toBe('')
  },
  600_000,
)
