import { computed } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { followsApi, followStateOf, type FollowState } from '@/common/api/follows'
import { useRecord } from '../useRecord'

/**
 * Whether the user follows a live account, for a `<person-follow>`. Undefined until it has loaded.
 *
 *     const follows = useFollowState(() => accountId)
 *     onShow(follows.refresh)
 */
export function useFollowState(accountId: () => string) {
  const api = useApi(followsApi)
  const record = useRecord(() => api.isFollowStatus({ followAccountId: accountId() }))
  const state = computed({
    get: () => followStateOf(record.data),
    set: (changed: FollowState | undefined) => void (record.data = changed),
  })
  return { state, refresh: record.refresh }
}
