import { computed } from 'vue'
import { usePageState, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { orderRecordApi } from '@/common/api/orderRecords'
import { handedRecord } from '@/common/handed'
import { orderKinds } from '@/common/orders/order'
import { orderOfRecord } from '@/common/orders/replies/shopOrders'
import { orderStates } from '@/common/orders/states'
import { useRecord } from '@/components/useRecord'

/** What the list from which the order was opened knows of it. */
interface Listed {
  id?: string
  orderId?: string
  orderList?: { orderId: string }[]
  orderStatus?: number
  isPubGoods?: number
  /** 2: goods that a franchise store has bought. */
  isSharedGoods?: number
  isFirmOrder?: number | boolean
  /** The state in words. */
  status?: string
  currTabInd?: number
}

/** In this tab of the list stand refunds, whose state the list knows better. */
const refundTab = 4

/** What has not been paid for is known by its first order. */
const idOf = ({ orderStatus, orderList, orderId, id = '' }: Listed) =>
  (Number(orderStatus) === orderStates.toPay && orderList?.[0]?.orderId) || (orderId ?? id)

/** An order as its shop sees it. */
export function useShopOrder() {
  const api = useApi(orderRecordApi)
  const { query, handed } = usePage()

  const listed = usePageState(
    'listed',
    handedRecord<Listed>(handed, query.data, 'id', 'orderId', 'isPubGoods', 'isSharedGoods', 'isFirmOrder'),
  )

  const record = useRecord(
    async () => {
      const { isSharedGoods, currTabInd, orderStatus } = listed.value
      const reply = await api.queryOrderDetail({ id: idOf(listed.value), isSharedGoods })
      return reply?.success && reply.data && Number(currTabInd) === refundTab
        ? { ...reply, data: { ...reply.data, orderStatus: Number(orderStatus) } }
        : reply
    },
    { emptyText: '订单已取消' },
  )

  const order = computed(() => {
    const { isSharedGoods, isPubGoods } = listed.value
    const kind = Number(isSharedGoods) === orderKinds.purchase ? isSharedGoods : isPubGoods
    return record.data && orderOfRecord(record.data, Number(kind ?? orderKinds.ordinary))
  })

  return {
    record,
    order,
    /** By the store that looks at it: whoever sells the goods has other lists. */
    bought: !listed.value.isFirmOrder,
    status: computed(() => listed.value.status ?? ''),
    /** The goods have gone into the stock. */
    markStored: () =>
      void (listed.value = { ...listed.value, isSharedGoods: orderKinds.purchase, status: '已入仓' }),
  }
}
