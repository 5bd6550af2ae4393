import { watch } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { shopsApi } from '@/common/api/shops'
import { eventBus, useEvent } from '@/common/eventBus'
import { currentUser } from '@/common/signIn/user'
import { useCollect } from './useCollect'

/** Every page that shows the shop hears of a change. */
export function useShopCollect(shopId: () => string) {
  const api = useApi(shopsApi)
  const collect = useCollect(async (userId, wanted) => {
    const reply = wanted
      ? await api.collectShop({ userId, shopId: shopId() })
      : await api.cancelShopCollect({ userId, shopIds: shopId() })
    if (reply?.success) eventBus.emit('isFollow', { shopId: shopId(), isFollow: wanted })
    return { reply, now: wanted }
  }, '请先登录')

  /** Since the server was asked: its answer comes too late. */
  let hasChanged = false
  watch(
    shopId,
    async (id) => {
      const user = currentUser()
      if (!id || !user) return void (collect.collected = false)
      hasChanged = false
      const reply = await api.isShopCollected({ userId: user.userId, shopId: id })
      if (id === shopId() && !hasChanged) collect.collected = Boolean(reply?.success)
    },
    { immediate: true },
  )
  useEvent('isFollow', (told) => {
    if (told.shopId !== shopId()) return
    hasChanged = true
    collect.collected = told.isFollow
  })
  return collect
}
