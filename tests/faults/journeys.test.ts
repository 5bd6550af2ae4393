import { expect, it } from 'vitest'
import type { Journey } from '../../tools/journeys/journey'
import { fine, judge } from '../../tools/journeys/walk'
import { fromOtherServer } from '../tour/otherServer'
import { requestFaults, walkWithFault } from './requestFaults'

/**
 * `npm run faults` injects every fault into every journey, which takes minutes. `npm run faults -- -t
 * 'checkout|recharge'` does so for these journeys alone. Normal test runs inject the worst faults, mostly into journeys
 * that move money.
 */
const isAll = import.meta.env.MODE === 'faults'
const worstFaults: (keyof typeof requestFaults)[] = [
  'its response gets lost, and all sign-ins end',
  'the app reloads meanwhile',
]
/**
 * Journeys without money. Their results appear in no records that the app could search, so a retry after a lost response
 * relies on idempotency keys.
 */
const relyingOnKeys = [
  ...[
    'clipComment',
    'evaluation',
    'newAddress',
    'specification',
    'feedback',
    'cart',
    'chatMessage',
    'giftGoods',
  ],
  ...['refund', 'olderRefund', 'afterSales', 'companyCard'],
]
const alwaysFaulty = [
  ...['checkout', 'recharge', 'bill'],
  ...['withdrawal', 'liveWithdrawal', 'mealIncome', 'marketTransfer', 'pickUp', 'couponSharing'],
  ...['clipComment', 'evaluation', 'newAddress', 'specification'],
]

/** Making a video needs a real browser. */
const files = import.meta.glob<Journey>(['/src/**/*.journey.ts', '!**/publish.journey.ts'], {
  import: 'default',
})
const journeys = Object.entries(files).map(([file, load]) => ({
  name: file.replace(/.*\/|\.journey\.ts/g, ''),
  load,
}))

it.each(journeys)(
  '$name has the same result with a server that sends other field types',
  async ({ load }) => {
    const journey = await load()
    const usual = await walkWithFault(journey)
    expect(usual.made, usual.story.join(' → ')).not.toEqual([])
    const walk = await walkWithFault(
      journey,
      (_, path) => async (send) => fromOtherServer(await send(), path),
    )
    expect(judge(walk, usual), walk.story.join(' → ')).toBe(fine)
  },
)

it.each(journeys.filter(({ name }) => isAll || alwaysFaulty.includes(name)))(
  '$name is done once, whatever fault occurs',
  async ({ name: journeyName, load }) => {
    const journey = await load()
    const servers = { ignoresKeys: !relyingOnKeys.includes(journeyName) }
    const usual = await walkWithFault(journey)
    expect(usual.isFinished ? usual.made.length : 0, usual.story.join(' → ')).toBeGreaterThan(0)
    const faults: string[] = []
    for (const [turn, { name, hasCreated }] of usual.requests.entries()) {
      if (!hasCreated) continue
      for (const kind of isAll ? (Object.keys(requestFaults) as typeof worstFaults) : worstFaults) {
        const walk = await walkWithFault(
          journey,
          (at) => (at === turn ? requestFaults[kind] : undefined),
          servers,
        )
        const verdict = judge(walk, usual)
        if (!verdict.startsWith(fine))
          faults.push(`${name}, ${kind}: ${verdict}\n  ${walk.story.join(' → ')}`)
      }
    }
    expect(faults.join('\n\n')).toBe('')
  },
  600_000,
)
