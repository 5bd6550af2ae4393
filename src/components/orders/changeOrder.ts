import { modal, toast } from '@/kit'
import { answerOf, type ApiEnvelope } from '@/common/reply'

/**
 * Asks whether a person means it, does it, and tells what came of it. Answers with the action once it is done, and with
 * "unsure" when the server says no, or nothing: then the order may stand elsewhere than the page shows. Nothing when it
 * was not done.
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
  const reply = await answerOf(send())
  if (reply) void toast(reply.message || (reply.success ? done : ''))
  return reply?.success ? action : 'unsure'
}
