import { shallowReactive } from 'vue'
import { toast } from '@/kit'
import { resultOf, type ApiEnvelope, type Failure } from '@/common/reply'

export interface PageRecord<Data = unknown> {
  /** Stays while it is asked for again, and when that fails; it goes when the server has none any more. */
  data: Data | undefined
  readonly loading: boolean
  /** Why it did not come. */
  readonly failed: Failure | undefined
  load: () => Promise<void>
}

/**
 * The one record that a page shows. Of several questions the last one counts.
 *
 *   const order = useRecord(() => api.queryOrder({ id }))
 *   onShow(order.load)
 *   <record-state v-if="!order.data" :record="order" />
 */
export function useRecord<Data>(
  ask: () => Promise<ApiEnvelope<Data | null> | undefined>,
  /** What is said when the server agrees, and has no such record. */
  none = '查询失败',
) {
  let run = 0
  const record = shallowReactive({
    data: undefined as Data | undefined,
    loading: false,
    failed: undefined as Failure | undefined,
    async load() {
      const asked = ++run
      record.loading = true
      const { reply, failure } = await resultOf(ask())
      if (asked !== run) return
      record.loading = false
      record.failed = reply?.data ? undefined : (failure ?? { reason: 'missing', message: none })
      if (reply) record.data = reply.data ?? undefined
      // The page shows why, unless it still shows what came before.
      else if (record.data) void toast(failure.message)
    },
  })
  return record as PageRecord<Data>
}
