import { ref } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { liveAccountsApi } from '@/common/api/liveAccounts'
import { dataOf } from '@/common/reply'
import { useApp } from '@/common/services'
import { liveAccount } from '@/common/signIn/liveAccount'
import { changeUser } from '@/common/signIn/signIn'
import type { LiveAccountInfo } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'

/** An anchor's account on his own pages: at first as the phone knows it. */
export function useAnchorInfo() {
  const app = useApp()
  const api = useApi(liveAccountsApi)
  const info = ref<Partial<LiveAccountInfo>>(getStored('anchorInfo') || (liveAccount() ?? {}))

  /** Rooms show him by his new name, too. */
  function keep(now: LiveAccountInfo) {
    info.value = now
    setStored('anchorInfo', now)
    const { accountName, accountAvatar } = now
    const known = liveAccount()
    if (known) changeUser(app, { dream: { ...known, accountName, accountAvatar } })
  }
  return {
    info,
    async load() {
      const now = await dataOf(api.getAccountById({ id: liveAccount()?.accountId ?? '' }))
      if (now) keep(now)
    },
    /** Answers whether the portal agrees. */
    async change(change: { accountName: string } | { accountAvatar: string }) {
      const { accountType, source } = info.value
      const reply = await api.editAccount({ ...change, accountType, source })
      if (!reply?.success) return false
      keep({ ...(info.value as LiveAccountInfo), ...change })
      return true
    },
  }
}
