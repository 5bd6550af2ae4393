import { toast } from '@/kit'
import type { ApiEnvelope } from '@/common/reply'
import { useSubmit } from '../useSubmit'

/**
 * Moves an order of a list on, without a question first. The list is read anew in any case: a lost answer may have been
 * a good one, and who was refused sees why. Until then nothing else can be done.
 *
 *   const change = useOrderChange(list.refresh)
 *   <button :disabled="change.busy" @click="change(() => api.confirmReceipt({ orderNumber }), '确认收货成功')">
 */
export const useOrderChange = (reload: () => Promise<unknown>) =>
  useSubmit(async (send: () => Promise<ApiEnvelope>, done: string) => {
    try {
      const reply = await send()
      void toast(reply.success ? done : reply.message)
    } finally {
      await reload()
    }
  })
