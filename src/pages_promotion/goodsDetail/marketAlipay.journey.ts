import type { Journey } from '../../../tools/journeys/journey'
import bankBuying from './marketBuying.journey'

/** Buys units like `marketBuying`, but pays with Alipay. */
export default {
  ...bankBuying,
  steps: [{ choose: '支付宝' }, { tap: /^支付$/, risky: true }, ...bankBuying.steps.slice(1)],
} satisfies Journey
