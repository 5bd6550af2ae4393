import { computed } from 'vue'
import { usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { orderRecordApi } from '@/common/api/orderRecords'
import { handedRecord } from '@/common/handed'
import { orderKinds } from '@/common/orders/order'
import { orderOfStoreRecord } from '@/common/orders/replies/shopOrders'
import { useRecord } from '../useRecord'

/** What a list hands on of an order. */
export interface StoreOrderVisit {
  id: string
  /** The order's `isPubGoods`. */
  isSharedGoods: number
  /** Of the list. */
  currTabInd: number
  /** 1 sends it, 2 changes its parcels. */
  type: number
}

/**
 * An order of what a franchise store sells for vouchers or in a green sale, on the pages that its list opens.
 * `asListed`: the server is asked with the kind that the list has told.
 */
export function useStoreOrder({ asListed = false } = {}) {
  const api = useApi(orderRecordApi)
  const { query, handed } = usePage()
  const named = ['id', 'isSharedGoods', 'currTabInd', 'type'] as const
  const visit = handedRecord<StoreOrderVisit>(handed, query.data, ...named)
  const { id = '', isSharedGoods } = visit

  /** Else it knows green sales by the code of voucher goods. */
  const kind = !asListed && Number(isSharedGoods) === orderKinds.greenSale ? 1 : isSharedGoods
  const record = useRecord(() => api.queryOrderDetail({ id, isSharedGoods: kind }))
  const order = computed(() => record.data && orderOfStoreRecord(record.data))
  return { visit, record, order }
}
