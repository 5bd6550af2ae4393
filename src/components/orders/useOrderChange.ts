import { modal, toast } from '@/kit'
import { responseOf, type ApiEnvelope } from '@/common/reply'
import { useSubmit } from '../useSubmit'

interface Words {
  /** Asked before anything happens. */
  question?: string
  /** Words of the button that agrees; beside it stands "再想想". */
  yes?: string
  /** Said once it is done, in place of the server's words. */
  done?: string
  /** Shown after a success without a message of the server. */
  fallback?: string
  /** Whether the page, read anew after a lost answer, shows that it has been done. */
  shows?: () => boolean
}

/** Asked before a buyer says that he has his goods. Those that he fetches are handed over for a code, which then ends. */
export const receiptQuestion = (isPickUp: boolean) =>
  `确定要确认收货吗?${isPickUp ? '\n确认后提货码失效，未取到商品请勿确认。' : ''}`

/**
 * Moves an order on, and tells what came of it. `onChanged` hears of the order what has been done, or "unsure" when the
 * server says no, or nothing: then it may stand elsewhere than the page shows. Until the page knows better, nothing else
 * can be done.
 *
 *   const change = useOrderChange(list.refresh)
 *   <button :disabled="change.busy" @click="change(order, 'cancel', () => api.cancel({ id }), { question: '…' })">
 */
export const useOrderChange = <Order, Action extends string>(
  onChanged: (order: Order, came: Action | 'unsure') => unknown,
) =>
  useSubmit(
    async (
      order: Order,
      action: Action,
      send: () => Promise<ApiEnvelope | undefined>,
      { question, yes, done, fallback = '操作成功', shows }: Words = {},
    ) => {
      const asked = {
        title: '温馨提示',
        content: question,
        ...(yes && { confirmText: yes, cancelText: '再想想' }),
      }
      if (question && !(await modal(asked))) return
      const reply = await responseOf(send())
      if (reply) void toast(reply.success ? (done ?? (reply.message || fallback)) : reply.message)
      await onChanged(order, reply?.success ? action : 'unsure')
      if (!reply && done && shows?.()) void toast(done)
    },
  )
