import { expect, it } from 'vitest'
import recharge from '../src/pages_live_app/wallet/recharge/recharge.journey'
import counter from '../src/pages_shop/myShop/scan/counter.journey'
import withdrawal from '../src/pages_shop/myShop/utilities/integral/withdrawal.journey'
import checkout from '../src/pages_user/order/checkout.journey'
import { browserFaults } from '../tools/journeys/browserFaults'
import { labelOf, type Journey } from '../tools/journeys/journey'
import { walkJourney } from '../tools/journeys/browserPhone'
import { browser } from './browser'

/** Faults that have cost users money before. `npm run faults:browser` tries all faults on all journeys. */
it.concurrent.each<[name: string, journey: Journey, fault: keyof typeof browserFaults, at: string]>([
  ['an order', checkout, 'responses get lost', '立即购买'],
  ['a payment', checkout, 'reload at once', '去支付'],
  ['a withdrawal', withdrawal, 'responses get lost', '确认提取货款'],
  ['a recharge', recharge, 'responses get lost', '支付'],
  ['a bill at the counter', counter, 'reload a moment later', '确定'],
])('makes %s once', async (_, journey, fault, at) => {
  const step = journey.steps.find((step) => labelOf(step) === at)
  if (!step) throw new Error(`The journey has no step called ${at}`)
  const { made, isFinished, story } = await walkJourney(browser, journey, {
    step,
    fault: browserFaults[fault]!,
  })
  expect({ made: made.length, isFinished }, story.join(' → ')).toEqual({ made: 1, isFinished: true })
})
