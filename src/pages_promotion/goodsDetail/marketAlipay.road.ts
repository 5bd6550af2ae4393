import type { Road } from '../../../tools/mishaps/road'
import bankBuying from './marketBuying.road'

/** The same, paid with Alipay. */
export default {
  ...bankBuying,
  steps: [{ choose: '支付宝' }, { tap: /^支付$/, risky: true }, ...bankBuying.steps.slice(1)],
} satisfies Road
