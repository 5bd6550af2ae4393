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

interface EmptyResponse<Data> {
  /** Takes the place of missing data. Like those of a server, it may lack fields. */
  emptyData?: Partial<Data>
  /** Says that there is no such record. */
  emptyText?: string
}

/**
 * The one record that a page shows. Of several questions the last one counts.
 *
 *   const order = useRecord(() => api.queryOrder({ id }))
 *   onShow(order.load)
 *   <record-state v-if="!order.data" :record="order" />
 *
 * A success without data means that there is no such record. Where the page can show 0 or nothing instead, such as the
 * balance of a new account, it gives the record for that case:
 *
 *   const wallet = useRecord(() => api.queryWallet(), { emptyData: { balance: 0 } })
 */
export function useRecord<Data>(
  ask: () => Promise<ApiEnvelope<Data | null> | undefined>,
  { emptyData, emptyText = '查询失败' }: EmptyResponse<Data> = {},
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
      if (reply) record.data = reply.data ?? (emptyData as Data | undefined)
      record.failed = failure ?? (record.data ? undefined : { reason: 'missing', message: emptyText })
      // The page shows why, unless it still shows what came before.
      if (failure && record.data) void toast(failure.message)
    },
  })
  return record as PageRecord<Data>
}
