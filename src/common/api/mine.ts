import { mall2 } from './endpoint'
import { openPaths } from './openPaths'

/** Numbers of open orders, by their next step. */
export interface OrderCounts {
  /** @open */
  unPaid?: number
  /** @open */
  unShipped?: number
  /** @open */
  unReceived?: number
  unEvaluated?: number
  /** @open */
  refunding?: number
}

/** Data of the "mine" tab. */
export const mineApi = {
  ymOrderCount: mall2<OrderCounts | null>('/api/vrelorder/ymOrderCount'),
  /** The consumer-rights hotline: `genre` 1. */
  queryRightsHotline: mall2<{ phone: string }[], { genre: 1 }>(openPaths.content.queryRightsHotline),
}
