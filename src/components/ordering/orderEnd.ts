import { bindApi } from '@/common/api/endpoint'
import { ordersApi } from '@/common/api/orders'
import { paymentApi } from '@/common/api/payment'
import { answerOf } from '@/common/reply'
import type { Services } from '@/common/services'

const unpaid = { status: '0', refund: 0, isPubGoods: '', goodsName: '', lastOrderId: '' } as const

/**
 * How the wait for a payment has ended elsewhere: the order has been paid, or it is not among the member's any more that
 * wait for it, where those of franchise stores never are. Nothing while it waits, and while the servers do not tell.
 */
export async function orderEnd(services: Services, ordernum: string, isPurchase = false) {
  const end = await look(services, ordernum, isPurchase)
  if (end !== 'cancelled') return end
  // Whoever takes a living order for a cancelled one orders twice, and lists learn of new orders late.
  await new Promise((done) => setTimeout(done, 2000))
  return look(services, ordernum, isPurchase)
}

async function look(services: Services, ordernum: string, isPurchase: boolean) {
  const { queryUnionPayOrderState } = bindApi(paymentApi, services)
  const { listYmOrderNew } = bindApi(ordersApi, services)
  const list = isPurchase ? undefined : await answerOf(listYmOrderNew({ pageNo: 1, pageSize: 50, ...unpaid }))
  // Asked last: an order that has left the list because it was paid is known to be so.
  const state = await queryUnionPayOrderState({ orderId: ordernum })
  if (!state?.success) return undefined
  if (state.data === 1) return 'paid'
  if (!list?.success || list.data.hasNextPage) return undefined
  return list.data.list.some(({ orderNumber }) => String(orderNumber) === ordernum) ? undefined : 'cancelled'
}
