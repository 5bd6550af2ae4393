import type { Road } from '../../tools/mishaps/road'
import bankOrder from './liveOrder.road'

/** The same, paid with Alipay. */
export default {
  ...bankOrder,
  steps: [{ choose: '支付宝' }, { tap: /^支付$/, risky: true }, ...bankOrder.steps.slice(1)],
} satisfies Road
