import { toast } from '@/kit'
import { bindApi, useApi } from '@/common/api/endpoint'
import { myShopApi, type MyShop, type ShopChange } from '@/common/api/myShop'
import { shopStates } from '@/common/reviews'
import { useApp } from '@/common/services'
import { changeUser } from '@/common/signIn/signIn'
import { currentUser } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'
import { useRecord } from '../useRecord'

declare module '@/common/stored' {
  interface Stored {
    /** What other pages of the shop read of it: its owner's papers stay with the server. */
    storeInfo: Pick<MyShop, 'id' | 'ownShopId' | 'companyName' | 'storeType' | 'omry_shop_type'>
    /** 1 merchant shop, 2 franchise store, 3 factory. */
    shopType: number
    /** Under which the shop's record is changed. */
    shopUpdateId: string
  }
}

/** Why a shop sells nothing now, in the mall's words; nothing for one that is open. */
export function closureReason({ status, businessCheckState }: Partial<MyShop>) {
  if (status === 0) return '店铺已禁用'
  return businessCheckState === shopStates.stopped ? '店铺停用' : undefined
}

/**
 * The shop of the signed-in user. What its other pages need of it is kept on the phone. Who has only applied for one,
 * or has given it up, has none.
 *
 *   const shop = useMyShop()
 *   onShow(shop.load)
 *   <no-shop v-if="shop.failed?.why === 'missing'" />
 */
export function useMyShop() {
  const app = useApp()
  const api = bindApi(myShopApi, app)
  return useRecord(async () => {
    const reply = await api.queryMyShop()
    if (reply?.success && reply.data) {
      const { businessCheckState: state } = reply.data
      if (state !== shopStates.open && state !== shopStates.stopped) return { ...reply, data: null }
      const { id, ownShopId, companyName, storeType, omry_shop_type } = reply.data
      setStored('storeInfo', { id, ownShopId, companyName, storeType, omry_shop_type })
      setStored('shopType', Number(storeType))
      setStored('shopUpdateId', id)
      // He may have signed in before he had a shop.
      if (currentUser()?.shopId !== ownShopId) changeUser(app, { shopId: ownShopId })
    }
    return reply
  })
}

/**
 * Changes something that shoppers see of the shop, and tells what came of it. Answers whether it has changed.
 *
 *   const change = useShopChange()
 *   if (await change({ phone })) …
 */
export function useShopChange() {
  const api = useApi(myShopApi)
  return async (change: ShopChange) => {
    const userId = currentUser()?.userId ?? ''
    const reply = await api.updateShopInfo({ id: getStored('shopUpdateId'), userId, ...change })
    if (reply) void toast(reply.message)
    return Boolean(reply?.success)
  }
}
