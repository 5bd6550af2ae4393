import { quietly, withTimeout } from '@/common/additionalRequests'
import { useApi } from '@/common/api/endpoint'
import { ordersApi } from '@/common/api/orders'
import { findRequestOf } from '@/common/orders/findOrder'
import { idsOf, orderKinds, type Order, type OrderWith } from '@/common/orders/order'
import { responseOf } from '@/common/reply'
import { forgetRequest } from '@/common/sending/sentRequests'
import { useApp } from '@/common/services'
import { unifiedPay } from '../payment/paymentProviders'
import { isSettled } from '../payment/payStates'
import { usePayment, type Bill, type PaySheetResult } from '../payment/usePayment'
import { useOrderChange } from './useOrderChange'

/**
 * Pays or cancels unpaid orders of the current user. `change` runs further actions on orders. `onChanged` is called as
 * described at `useOrderChange`.
 */
export function useUnpaidOrders<Action extends string>(
  onPaid: (result: PaySheetResult) => void,
  onChanged: (order: Order, result: Action | 'cancel' | 'unsure') => unknown,
) {
  const services = useApp()
  const api = useApi(ordersApi)
  const payment = usePayment(onPaid)
  const change = useOrderChange(onChanged)

  function providerFor(order: Order) {
    const isPurchase = order.isPubGoods === orderKinds.purchase
    const record = isPurchase
      ? { id: order.orderId }
      : { id: idsOf(order), isSharedGoods: Number(order.isPubGoods) }
    return unifiedPay({ isPurchase, record })
  }

  function cancel(order: OrderWith<'orderNumber'>) {
    const { orderNumber, totalAmount } = order
    async function send() {
      if (!(await payment.canCancel(orderNumber, totalAmount, providerFor(order)))) return undefined
      const request = await withTimeout(findRequestOf(quietly(services), order))
      const reply = await api.cancelMemberOrders({ orderId: idsOf(order) })
      if (reply?.success && request) forgetRequest(request)
      return reply
    }
    return change(order, 'cancel', send, { question: '确定要取消此订单吗?' })
  }

  /**
   * Called when the mall refuses a payment for the order. It may have been paid or cancelled elsewhere; then the pay
   * sheet closes.
   */
  async function refresh(order: OrderWith<'orderNumber'>) {
    const state = await responseOf(providerFor(order)(services).readState(order.orderNumber))
    if (isSettled(state)) payment.close()
    return onChanged(order, 'unsure')
  }

  return {
    payment,
    change,
    cancel,
    pay: (order: OrderWith<'orderNumber'>, price: Bill['price'], orderType: Bill['orderType']) =>
      payment.open({
        price,
        ordernum: order.orderNumber,
        orderType,
        provider: providerFor(order),
        onRefused: () => refresh(order),
      }),
  }
}
