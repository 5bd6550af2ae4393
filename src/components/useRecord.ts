import { shallowReactive } from 'vue'
import { toast } from '@/kit'
import type { ApiEnvelope, Failure } from '@/common/reply'
import { latestResult } from './latestResult'
import { useSignInReturn } from './useSignInReturn'

export interface PageRecord<Data = unknown> {
  /**
   * Kept while the record reloads, and when that fails. Undefined once the server has no such record any more. A page
   * can set it, for example to an empty record that the user is about to fill in.
   */
  data: Data | undefined
  readonly loading: boolean
  /** Why the last request failed. */
  readonly failed: Failure | undefined
  load: () => Promise<void>
  /** Like `load`, but without a message when it fails: for requests that the user has not caused. */
  refresh: () => Promise<void>
}

interface EmptyResponse<Data> {
  /** Used when the response has no data. Fields may be missing, as in server data. */
  emptyData?: Partial<Data>
  /** Message for a record that does not exist. */
  emptyText?: string
}

/**
 * Loads the one record that a page shows. Only the response to the latest request counts. If the page sets `data`
 * during a request, for example after the user has changed something, the response may be older: the record loads
 * again.
 *
 *   const order = useRecord(() => api.queryOrder({ id }))
 *   onShow(order.load)
 *   <record-state v-if="!order.data" :record="order" />
 *
 * A successful response without data means that the record does not exist. Where the page can show 0 or an empty value
 * instead, such as the balance of a new account, pass `emptyData`:
 *
 *   const wallet = useRecord(() => api.queryWallet(), { emptyData: { balance: 0 } })
 */
export function useRecord<Data>(
  request: () => Promise<ApiEnvelope<Data | null> | undefined>,
  { emptyData, emptyText = '查询失败' }: EmptyResponse<Data> = {},
) {
  const latest = latestResult(() => record.data)
  async function refresh() {
    record.loading = true
    const result = await latest(request)
    if (!result) return undefined
    const { reply, failure } = result
    record.loading = false
    // Some records are a single text of the response, which is "" when it is missing.
    const data = reply?.data === '' ? undefined : reply?.data
    if (reply) record.data = data ?? (emptyData as Data | undefined)
    record.failed =
      failure ?? (record.data === undefined ? { reason: 'missing', message: emptyText } : undefined)
    return failure
  }
  const record = shallowReactive({
    data: undefined as Data | undefined,
    loading: false,
    failed: undefined as Failure | undefined,
    async load() {
      const failure = await refresh()
      // Without data, the page itself shows the failure. With older data it does not, so a toast does.
      if (failure && record.data !== undefined) void toast(failure.message)
    },
    refresh: async () => void (await refresh()),
  })
  useSignInReturn(() => record.failed?.reason === 'signedOut' && !record.loading, record.refresh)
  return record as PageRecord<Data>
}
