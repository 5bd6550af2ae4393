import { watch } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { shopsApi } from '@/common/api/shops'
import { eventBus, useEvent } from '@/common/eventBus'
import { concernsUser } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'
import { useUserChange } from '../useUserChange'
import { useCollect } from './useCollect'

/** Collects a shop. A change is synchronised with every page that shows the shop. */
export function useShopCollect(shopId: () => string) {
  const api = useApi(shopsApi)
  /** Whether the state has changed since the last request, so that its response is outdated. */
  let hasChanged = false
  const collect = useCollect({
    signInText: '请先登录',
    async loadState() {
      const id = shopId()
      const user = currentUser()
      if (!id || !user) return false
      hasChanged = false
      const reply = await api.isShopCollected({ userId: user.userId, shopId: id })
      if (!reply || concernsUser(reply.code) || id !== shopId() || hasChanged) return undefined
      return reply.success
    },
    async change(userId, wanted) {
      const reply = wanted
        ? await api.collectShop({ userId, shopId: shopId() })
        : await api.cancelShopCollect({ userId, shopIds: shopId() })
      if (reply?.success) eventBus.emit('isFollow', { shopId: shopId(), isFollow: wanted })
      return { reply, now: wanted }
    },
  })
  watch(shopId, collect.refresh, { immediate: true })
  useUserChange(collect.refresh)
  useEvent('isFollow', (change) => {
    if (change.shopId !== shopId()) return
    hasChanged = true
    collect.collected = change.isFollow
  })
  return collect
}
