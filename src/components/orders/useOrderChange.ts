import { modal, toast, usePage } from '@/kit'
import { responseOf, type ApiEnvelope } from '@/common/reply'
import { useSubmit } from '../useSubmit'

interface Texts {
  /** Confirmation shown before the request. */
  question?: string
  /** Label of the confirm button; the cancel button is then "再想想". */
  yes?: string
  /** Message after a success. Replaces the server's message. */
  done?: string
  /** Message after a success for which the server sends none. */
  fallback?: string
  /** Checks the reloaded page after a lost response: whether the action was carried out. */
  isDone?: () => boolean
}

/**
 * The confirmation before a buyer confirms receipt. This also invalidates the pick-up code, which the buyer still needs
 * if they have not picked up the goods.
 */
export const receiptQuestion = (isPickUp: boolean) =>
  `确定要确认收货吗?${isPickUp ? '\n确认后提货码失效，未取到商品请勿确认。' : ''}`

/**
 * Runs an action on an order and shows the result. `onChanged` is called with the action, or with "unsure" after a
 * refusal or without a response: the order's state may then differ from what the page shows. Until `onChanged` has
 * resolved, further actions are ignored.
 *
 *     const change = useOrderChange(list.refresh)
 *     <button :disabled="change.busy" @click="change(order, 'cancel', () => api.cancel({ id }), { question: '…' })">
 */
export function useOrderChange<Order, Action extends string>(
  onChanged: (order: Order, result: Action | 'unsure') => unknown,
) {
  const page = usePage()
  return useSubmit(
    async (
      order: Order,
      action: Action,
      send: () => Promise<ApiEnvelope | undefined>,
      { question, yes, done, fallback = '操作成功', isDone }: Texts = {},
    ) => {
      const buttons = yes ? ({ confirmText: yes, cancelText: '再想想' } as const) : {}
      if (question && !(await modal(page, { title: '温馨提示', content: question, ...buttons }))) return
      const reply = await responseOf(send())
      if (reply) void toast(reply.success ? (done ?? (reply.message || fallback)) : reply.message)
      await onChanged(order, reply?.success ? action : 'unsure')
      if (!reply && done && isDone?.()) void toast(done)
    },
  )
}
