import { expect, it } from 'vitest'
import { watch } from 'vue'
import { navigateBack, openPage } from '@/kit'
import type { Journey } from '../../tools/journeys/journey'
import { fine, judge } from '../../tools/journeys/walk'
import { fromOtherServer } from '../tour/otherServer'
import { requestFaults, walkWithFault } from './requestFaults'
import type { TestPhone } from './testPhone'

/**
 * `npm run faults` injects every fault into every journey, which takes minutes. `npm run faults -- -t
 * 'checkout|recharge'` does so for these journeys alone. Normal test runs inject the worst faults into the journeys
 * with `isAlwaysTested`.
 */
const isAll = import.meta.env.MODE === 'faults'
const worstFaults: (keyof typeof requestFaults)[] = [
  'its response gets lost, and all sign-ins end',
  'the app reloads meanwhile',
]

/** Making a video needs a real browser. */
const files = import.meta.glob<Journey>(['/src/**/*.journey.ts', '!**/publish.journey.ts'], {
  import: 'default',
  eager: true,
})
const journeys = Object.entries(files).map(([file, journey]) => ({
  name: file.replace(/.*\/|\.journey\.ts/g, ''),
  journey,
}))

it.each(journeys)(
  '$name has the same result with a server that sends other field types',
  async ({ journey }) => {
    const usual = await walkWithFault(journey)
    expect(usual.made, usual.story.join(' → ')).not.toEqual([])
    expect(usual.story, 'Without faults, the first attempt reaches the end').not.toContain('starts again')
    const walk = await walkWithFault(
      journey,
      (_, path) => async (send) => fromOtherServer(await send(), path),
    )
    expect(judge(walk, usual), walk.story.join(' → ')).toBe(fine)
  },
)

it.each(journeys)(
  '$name keeps a page that the user opens before a response, and continues when they are back',
  async ({ journey }) => {
    const made = ({ world }: TestPhone) => JSON.stringify(journey.made(world))
    let isAway = false
    const replacedBy: string[] = []
    const { isFinished, story } = await walkWithFault(journey, () => async (send, phone) => {
      const before = made(phone)
      const response = await send()
      if (isAway || made(phone) === before) return response
      isAway = true
      const page = await openPage('/pages_document/privacyManagement')
      watch(
        () => page!.place,
        () => isAway && replacedBy.push(phone.where()),
        { flush: 'sync' },
      )
      setTimeout(() => {
        isAway = false
        void navigateBack()
      }, 2000)
      return response
    })
    expect({ replacedBy, isFinished }, story.join(' → ')).toEqual({ replacedBy: [], isFinished: true })
    expect(story).not.toContain('starts again')
  },
)

it.each(journeys.filter(({ journey }) => isAll || journey.isAlwaysTested))(
  '$name is done once, whatever fault occurs',
  async ({ journey }) => {
    const servers = { ignoresKeys: !journey.needsKeys }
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
