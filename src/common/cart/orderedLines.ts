import { cartApi, type CartRemoval } from '../api/cart'
import { bindApi } from '../api/endpoint'
import { purchasingApi } from '../api/purchasing'
import { eventBus } from '../eventBus'
import { renewCartBadge } from './cartBadge'
import { responseOf } from '../reply'
import type { Services } from '../services'
import { currentUser } from '../signIn/user'
import { getStored, setStored } from '../stored'

/** That of shoppers, or that of a franchise store. */
type Cart = 'shopping' | 'purchase'

declare module '../stored' {
  interface Stored {
    /** What has been ordered, until the server has said that it is out of the cart. */
    orderedLines: Partial<Record<Cart, CartRemoval>>
  }
}

/**
 * Takes out of a cart what has been ordered. What no answer has come for is taken out before anybody sees the cart
 * again, or adds to it.
 */
export async function removeOrderedLines(services: Services, cart: Cart, ordered: CartRemoval = []) {
  const waiting = getStored('orderedLines') || {}
  const lines = [...(waiting[cart] ?? []), ...ordered]
  if (!lines.length) return
  if (ordered.length) eventBus.emit('cartOrdered')
  setStored('orderedLines', { ...waiting, [cart]: lines })

  const { userId = '' } = currentUser() ?? {}
  const repositoryIds = lines.map(({ repositoryId }) => repositoryId)
  const reply = await responseOf<unknown>(
    cart === 'purchase'
      ? bindApi(purchasingApi, services).removePurchaseGoodsCart({ repositoryIds, userId })
      : bindApi(cartApi, services).removeCartGoods({ repositoryInfo: JSON.stringify(lines), userId }),
  )
  if (!reply) return
  const left = (getStored('orderedLines') || {})[cart]?.slice(lines.length)
  setStored('orderedLines', { ...getStored('orderedLines'), [cart]: left })
  if (cart === 'shopping') await renewCartBadge(services)
}
