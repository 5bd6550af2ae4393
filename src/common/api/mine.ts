import { mall2 } from './endpoint'

/** Orders that wait for something, by what they wait for. */
export interface OrderCounts {
  unPaid?: number
  unShipped?: number
  unReceived?: number
  unEvaluated?: number
  refunding?: number
}

/** What the "mine" tab shows of its user. */
export const mineApi = {
  ymOrderCount: mall2<OrderCounts | null>('/api/vrelorder/ymOrderCount'),
  /** Where consumers find help with their rights: `genre` 1. */
  queryRightsHotline: mall2<{ phone: string }[], { genre: 1 }>('/api/common/hotline/list'),
}
