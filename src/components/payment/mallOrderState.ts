import { writeSessionState, readSessionState } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { ordersApi } from '@/common/api/orders'
import { paymentApi } from '@/common/api/payment'
import { orderStates, type OrderState } from '@/common/orders/states'
import { ReportedError, resultOf } from '@/common/reply'
import type { Services } from '@/common/services'
import type { PayState } from './paymentProviders'
import { seconds } from './useStartedPayments'

/** In ms. After this time all servers of the mall know a new order. */
const creationTime = 10_000
const paidStates: OrderState[] = Object.values(orderStates).filter((state) => state !== orderStates.toPay)

/**
 * Reads the payment state from the order's record. New orders appear there late, so a missing record means `closed`
 * only when the record was seen before, at least `creationTime` ago, and is still missing a moment later.
 */
async function recordedState(
  services: Services,
  ordernum: string,
  kind: number,
): Promise<PayState | undefined> {
  const { orderUserDetails } = bindApi(ordersApi, services)
  const read = () => resultOf(orderUserDetails({ orderId: `[${ordernum}]`, isSharedGoods: kind }))
  let { reply } = await read()
  if (!reply) return undefined
  const firstSeen = `order ${ordernum} first seen`
  const since = readSessionState(firstSeen) as number | undefined
  if (!reply.data) {
    if (!since || Date.now() - since < creationTime) return undefined
    await seconds(2)
    reply = (await read()).reply
    if (!reply) return undefined
    if (!reply.data) return 'closed'
  }
  if (!since) writeSessionState(firstSeen, Date.now())
  const { shippingState } = reply.data
  if (shippingState === orderStates.toPay) return 'unpaid'
  return paidStates.includes(shippingState as OrderState) ? 'paid' : undefined
}

/**
 * Returns the payment state of an order of the mall. The payment servers miss some payments, so the order's record is
 * read as well.
 */
export async function mallOrderState(services: Services, ordernum: string, kind: number): Promise<PayState> {
  const payment = await bindApi(paymentApi, services).queryUnionPayOrderState({ orderId: ordernum })
  if (payment?.success && Number(payment.data) === 1) return 'paid'
  const recorded = payment && (await recordedState(services, ordernum, kind))
  if (!recorded && !payment?.success) throw new ReportedError(payment?.message, payment)
  return recorded ?? 'unpaid'
}
