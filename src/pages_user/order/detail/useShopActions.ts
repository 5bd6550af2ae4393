import { computed } from 'vue'
import { addressOf, modal, navigateBack, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { ordersApi } from '@/common/api/orders'
import { useApp } from '@/common/services'
import { scanWriteOff } from '@/components/orders/scanWriteOff'
import { parcelKey, useLogistics } from '@/components/orders/useLogistics'
import { idsOf } from '@/components/orders/useOrderActions'
import { unifiedPay } from '@/components/payment/payWays'
import { usePayment } from '@/components/payment/usePayment'
import { useLeaveLater } from '@/components/useLeaveLater'
import { useSubmit } from '@/components/useSubmit'
import type { ShopOrder } from './useShopOrder'

const purchaseOrders = '/pages_shop/myShop/franchiseStoreTools/purchasingOrder/index'

interface Button {
  label: string
  /** It brings the order on. */
  main?: true
  run: () => unknown
}

/** What a shop does for an order, and a franchise store for what it has bought. */
export function useShopActions({ record, order, isShared, isFirmOrder, markStored }: ShopOrder) {
  const services = useApp()
  const { $common } = services
  const api = useApi(ordersApi)
  const leaveLater = useLeaveLater()
  const logistics = useLogistics()
  const payment = usePayment(({ payt, price }) => {
    const result = addressOf('/pages_other/paySuccess', { payt, price, redUrl: purchaseOrders })
    $common.routerJump(result, 'redirectTo')
  })

  function pay() {
    if (!order.value) return
    const { orderNumber: ordernum, totalAmount: price, shops } = order.value
    const orderType = isShared.value ? 'firmOrder' : 'memberOrder'
    const way = unifiedPay({ shopId: shops[0]?.shopId, isPurchase: isShared.value })
    void payment.open({ ordernum, price, orderType, way })
  }

  const cancel = useSubmit(async () => {
    if (!order.value || !(await modal({ title: '确定要取消此订单吗?' }))) return
    const reply = await api.cancelMemberOrders({ orderId: idsOf(order.value) })
    void toast(reply?.message ?? '')
    if (reply?.success) await leaveLater(navigateBack, 2000)
  })

  /** The goods of a purchase go into the stock. */
  const store = useSubmit(async () => {
    const [line] = record.data?.items ?? []
    if (!record.data || !line || !(await modal({ title: '确定要确认收货吗?' }))) return
    const reply = await api.confirmInHold({
      orderId: record.data.id,
      shopId: record.data.shopId,
      productId: line.productId,
      repositoryId: line.repositoryId,
      productDetailGroupName: line.productdetailgroupname,
      count: line.quantity,
    })
    void toast(reply.message)
    if (!reply.success) return
    markStored()
    await record.load()
  })

  /** 1 sends the order, 2 changes its parcel. */
  const ship = (type: 1 | 2) =>
    $common.routerJump(
      addressOf('/pages_shop/myShop/utilities/userOrder/sendGoods', { id: record.data?.id, type }),
    )

  function follow() {
    const { shipNumber = '', consigneePhone } = record.data ?? {}
    return logistics.open(parcelKey(shipNumber, consigneePhone))
  }

  const buttons = computed((): Button[] => {
    if (!order.value) return []
    const { orderStatus: state, pickUp } = order.value
    const parcel: Button = { label: '查看物流', run: follow }
    if (state === 0)
      return [
        { label: '取消订单', run: () => cancel() },
        { label: '订单支付', main: true, run: pay },
      ]
    if (isShared.value) {
      const stores = state === 4 && !isFirmOrder
      return [
        ...(!pickUp && [4, 5, 6].includes(state) ? [parcel] : []),
        ...(stores ? [{ label: '确认收货', main: true, run: () => store() } as const] : []),
      ]
    }
    if (pickUp) return state === 4 ? [{ label: '核销', main: true, run: () => scanWriteOff(services) }] : []
    if (state === 3) return [{ label: '去发货', main: true, run: () => ship(1) }]
    if (state === 4) return [{ label: '更改物流', run: () => ship(2) }, parcel]
    return state === 5 || state === 6 ? [parcel] : []
  })

  return {
    buttons,
    isBusy: computed(() => cancel.busy || store.busy),
    payment,
    logistics,
  }
}
