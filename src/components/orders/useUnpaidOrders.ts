import { useApi } from '@/common/api/endpoint'
import { ordersApi } from '@/common/api/orders'
import { idsOf, orderKinds, type Order } from '@/common/orders/order'
import { orderStates } from '@/common/orders/states'
import { resultOf } from '@/common/reply'
import { unifiedPay } from '../payment/paymentProviders'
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
  const api = useApi(ordersApi)
  const payment = usePayment(onPaid)
  const change = useOrderChange(onChanged)

  function cancel(order: Order) {
    const { orderNumber, totalAmount } = order
    const provider = unifiedPay({ isPurchase: order.isPubGoods === orderKinds.purchase })
    const send = async () =>
      (await payment.canCancel(orderNumber, totalAmount, provider))
        ? api.cancelMemberOrders({ orderId: idsOf(order) })
        : undefined
    return change(order, 'cancel', send, { question: '确定要取消此订单吗?' })
  }

  /**
   * Called when the mall refuses a payment for the order. It may have been paid or cancelled elsewhere; then the pay
   * sheet closes.
   */
  async function refresh(order: Order) {
    const request = { orderId: idsOf(order), isSharedGoods: order.isPubGoods }
    const { reply } = await resultOf(api.orderUserDetails(request))
    if (reply && reply.data?.shippingState !== orderStates.toPay) payment.close()
    return onChanged(order, 'unsure')
  }

  return {
    payment,
    change,
    cancel,
    pay: (order: Order, price: Bill['price'], bill: Pick<Bill, 'orderType' | 'provider'>) =>
      payment.open({ price, ordernum: order.orderNumber, onRefused: () => refresh(order), ...bill }),
  }
}
