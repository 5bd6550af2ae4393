import { modal, toast } from '@/kit'
import type { ApiEnvelope } from '@/common/reply'

/**
 * Asks whether a person means it, does it, and tells what came of it. Answers whether the order has changed.
 *
 *   const changed = await changeOrder('确定要取消此订单吗?', () => api.cancelMemberOrders({ orderId }))
 */
export async function changeOrder(question: string, send: () => Promise<ApiEnvelope | undefined>, done = '') {
  if (!(await modal({ title: '温馨提示', content: question }))) return false
  const reply = await send()
  if (!reply) return false
  void toast(reply.message || (reply.success ? done : ''))
  return reply.success
}
