import { shallowReactive } from 'vue'
import { toast } from '@/kit'
import { Told, type ApiEnvelope } from '@/common/reply'

export interface PageRecord<Data = unknown> {
  /** Stays while it is asked for again, and when that fails. */
  data: Data | undefined
  readonly loading: boolean
  readonly failed: boolean
  load: () => Promise<void>
}

/**
 * The one record that a page shows. Of several questions the last one counts.
 *
 *   const order = useRecord(() => api.queryOrder({ id }))
 *   onShow(order.load)
 *   <record-state v-if="!order.data" :record="order" />
 */
export function useRecord<Data>(ask: () => Promise<ApiEnvelope<Data | null> | undefined>) {
  let run = 0
  const record = shallowReactive({
    data: undefined as Data | undefined,
    loading: false,
    failed: false,
    async load() {
      const asked = ++run
      record.loading = true
      const reply = await ask().catch((error: unknown) => {
        if (!(error instanceof Told)) console.error(error)
        return undefined
      })
      if (asked !== run) return
      record.loading = false
      record.failed = !reply?.data
      if (reply?.data) record.data = reply.data
      else if (reply) void toast(reply.message || '查询失败')
    },
  })
  return record as PageRecord<Data>
}
