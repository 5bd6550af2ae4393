import { modal, toast } from '@/kit'
import type { ApiEnvelope } from '@/common/reply'

/**
 * Asks whether a person means it, does it, and tells what came of it. Answers with the action once it is done, and with
 * "refused" when the server says no: then the order stands elsewhere than the page shows. Nothing when it was not done.
 *
 *   const came = await changeOrder('cancel', '确定要取消此订单吗?', () => api.cancelMemberOrders({ orderId }))
 *   if (came) await onChanged(order, came)
 */
export async function changeOrder<Action extends string>(
  action: Action,
  question: string,
  send: () => Promise<ApiEnvelope | undefined>,
  done = '',
) {
  if (!(await modal({ title: '温馨提示', content: question }))) return undefined
  const reply = await send()
  if (!reply) return undefined
  void toast(reply.message || (reply.success ? done : ''))
  return reply.success ? action : 'refused'
}
