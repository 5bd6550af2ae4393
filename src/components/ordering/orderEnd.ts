import { bindApi } from '@/common/api/endpoint'
import { ordersApi } from '@/common/api/orders'
import { paymentApi } from '@/common/api/payment'
import { answerOf } from '@/common/reply'
import type { Services } from '@/common/services'

/**
 * How the wait for a member's payment has ended elsewhere: his order has been paid, or it is not among those any more
 * that wait for it. Nothing while it waits, and while the servers do not tell.
 */
export async function orderEnd(services: Services, ordernum: string) {
  const { queryUnionPayOrderState } = bindApi(paymentApi, services)
  const { listYmOrderNew } = bindApi(ordersApi, services)
  const state = await queryUnionPayOrderState({ orderId: ordernum })
  // They may not know so young an order.
  if (!state?.success) return undefined
  if (state.data === 1) return 'paid'

  const unpaid = { status: '0', refund: 0, isPubGoods: '', goodsName: '', lastOrderId: '' } as const
  const reply = await answerOf(listYmOrderNew({ pageNo: 1, pageSize: 50, ...unpaid }))
  if (!reply?.success || reply.data.hasNextPage) return undefined
  return reply.data.list.some(({ orderNumber }) => String(orderNumber) === ordernum) ? undefined : 'cancelled'
}
