import type { Journey } from '../../tools/journeys/journey'
import bankOrder from './liveOrder.journey'

/** The same order, paid with Alipay. */
export default {
  ...bankOrder,
  steps: [
    { choose: '支付宝' },
    { tap: /^支付$/, risky: true },
    ...bankOrder.steps.slice(1),
    { tap: '我没有付款' },
  ],
} satisfies Journey
