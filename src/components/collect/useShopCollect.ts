import { watch } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { shopsApi } from '@/common/api/shops'
import { eventBus, useEvent } from '@/common/eventBus'
import { currentUser } from '@/common/signIn/user'
import { useUserChange } from '../useUserChange'
import { useCollect } from './useCollect'

/** Every page that shows the shop hears of a change. */
export function useShopCollect(shopId: () => string) {
  const api = useApi(shopsApi)
  /** Since the server was asked: its answer comes too late. */
  let hasChanged = false
  const collect = useCollect({
    signInText: '请先登录',
    async ask() {
      const id = shopId()
      const user = currentUser()
      if (!id || !user) return false
      hasChanged = false
      const reply = await api.isShopCollected({ userId: user.userId, shopId: id })
      return id === shopId() && !hasChanged ? reply?.success : undefined
    },
    async change(userId, wanted) {
      const reply = wanted
        ? await api.collectShop({ userId, shopId: shopId() })
        : await api.cancelShopCollect({ userId, shopIds: shopId() })
      if (reply?.success) eventBus.emit('isFollow', { shopId: shopId(), isFollow: wanted })
      return { reply, now: wanted }
    },
  })
  watch(shopId, collect.renew, { immediate: true })
  useUserChange(collect.renew)
  useEvent('isFollow', (told) => {
    if (told.shopId !== shopId()) return
    hasChanged = true
    collect.collected = told.isFollow
  })
  return collect
}
