import { computed } from 'vue'
import { usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { orderRecordApi } from '@/common/api/orderRecords'
import { handedRecord } from '@/common/handed'
import { orderKinds } from '@/common/orders/order'
import { orderOfStoreRecord } from '@/common/orders/replies/shopOrders'
import { useRecord } from '../useRecord'

/** Data that a list passes to the page of an order. */
export interface StoreOrderVisit {
  id: string
  /** The order's `isPubGoods`. */
  isSharedGoods: number
  /** 1 sends the order, 2 changes its parcels. */
  type: number
}

/**
 * An order sold by a franchise store for vouchers or in a green sale, on the pages that its list opens. `asListed`:
 * requests the order with the kind from the list, unchanged.
 */
export function useStoreOrder({ asListed = false } = {}) {
  const api = useApi(orderRecordApi)
  const { query, handed } = usePage()
  const fields = ['id', 'isSharedGoods', 'type'] as const
  const visit = handedRecord<StoreOrderVisit>(handed, query.data, ...fields)
  const { id = '', isSharedGoods } = visit

  /** Otherwise the server expects the code of voucher goods (1) for green sales. */
  const kind = !asListed && Number(isSharedGoods) === orderKinds.greenSale ? 1 : isSharedGoods
  const record = useRecord(() => api.queryOrderDetail({ id, isSharedGoods: kind }))
  const order = computed(() => record.data && orderOfStoreRecord(record.data))
  return { visit, record, order }
}
