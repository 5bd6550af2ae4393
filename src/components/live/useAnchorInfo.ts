import { ref } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { liveAccountsApi } from '@/common/api/liveAccounts'
import { dataOf } from '@/common/reply'
import { useApp } from '@/common/services'
import { liveAccount } from '@/common/signIn/liveAccount'
import { changeUser } from '@/common/signIn/signIn'
import type { LiveAccountInfo } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'

/** The anchor's own live account, initially as stored on the phone. */
export function useAnchorInfo() {
  const app = useApp()
  const api = useApi(liveAccountsApi)
  const info = ref<Partial<LiveAccountInfo>>(getStored('anchorInfo') || (liveAccount() ?? {}))

  /** Also updates the signed-in user's live account, which names the anchor in requests about rooms. */
  function save(now: LiveAccountInfo) {
    info.value = now
    setStored('anchorInfo', now)
    const { accountName, accountAvatar } = now
    const account = liveAccount()
    if (account) changeUser(app, { dream: { ...account, accountName, accountAvatar } })
  }
  return {
    info,
    async load() {
      const now = await dataOf(api.getAccountById({ id: liveAccount()?.accountId ?? '' }))
      if (now) save(now)
    },
    /** Resolves to whether the change was accepted. */
    async change(change: { accountName: string } | { accountAvatar: string }) {
      const { accountType, source } = info.value
      const unchanged = { accountType, source }
      const reply =
        'accountName' in change
          ? await api.renameAccount({ ...change, ...unchanged })
          : await api.changeAvatar({ ...change, ...unchanged })
      if (!reply?.success) return false
      save({ ...(info.value as LiveAccountInfo), ...change })
      return true
    },
  }
}
