import { shallowReactive } from 'vue'
import { toast } from '@/kit'
import { Told, type ApiEnvelope } from '@/common/reply'

export interface PageRecord<Data = unknown> {
  /** Stays while it is asked for again, and when that fails. */
  data: Data | undefined
  readonly loading: boolean
  /** No answer came, or one without the record. */
  readonly failed: false | 'lost' | 'refused'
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
    failed: false as PageRecord['failed'],
    async load() {
      const asked = ++run
      record.loading = true
      const reply = await ask().catch((error: unknown) => {
        if (!(error instanceof Told)) console.error(error)
        return undefined
      })
      if (asked !== run) return
      record.loading = false
      record.failed = !reply ? 'lost' : reply.data ? false : 'refused'
      if (reply?.data) record.data = reply.data
      else if (reply) void toast(reply.message || '查询失败')
    },
  })
  return record as PageRecord<Data>
}
