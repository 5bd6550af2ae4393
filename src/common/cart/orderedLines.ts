import { cartApi, type CartRemoval } from '../api/cart'
import { bindApi } from '../api/endpoint'
import { purchasingApi } from '../api/purchasing'
import { eventBus } from '../eventBus'
import { renewCartBadge } from './cartBadge'
import { responseOf } from '../reply'
import type { Services } from '../services'
import { currentUser } from '../signIn/user'
import { getStored, setStored } from '../stored'

/** The shopper's cart, or a franchise store's purchase cart. */
type Cart = 'shopping' | 'purchase'

declare module '../stored' {
  interface Stored {
    /** Ordered lines whose removal from the cart has not been confirmed yet. */
    orderedLines: Partial<Record<Cart, CartRemoval>>
  }
}

/**
 * Removes ordered lines from a cart. Lines whose removal got no response are removed again before the cart is next
 * shown or changed.
 */
export async function removeOrderedLines(services: Services, cart: Cart, ordered: CartRemoval = []) {
  const waiting = getStored('orderedLines') || {}
  const lines = [...(waiting[cart] ?? []), ...ordered]
  if (!lines.length) return
  if (ordered.length) eventBus.emit('cartChanged')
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
