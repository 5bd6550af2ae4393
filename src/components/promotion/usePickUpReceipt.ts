import { useApi } from '@/common/api/endpoint'
import { promotionOrdersApi } from '@/common/api/promotionOrders'
import { useOrderChange } from '../orders/useOrderChange'

/** Confirms the receipt of goods sent by the market. */
export function usePickUpReceipt(onChanged: () => unknown) {
  const api = useApi(promotionOrdersApi)
  const change = useOrderChange<string, 'receive'>(onChanged)
  const receive = (id: string) =>
    change(id, 'receive', () => api.confirmReceipt({ id, logisticsStatus: 3 }), {
      question: '请问是否确认收货？',
      yes: '确认收货',
    })
  return Object.defineProperty(receive, 'busy', { get: () => change.busy }) as typeof receive & {
    readonly busy: boolean
  }
}
