import { reactive } from 'vue'
import { hideLoading, showLoading, toast } from '@/kit'
import type { CartLine, CartShop } from '@/common/api/cart'
import { useEvent } from '@/common/eventBus'
import { signInFirst } from '@/common/signIn/loginNavigation'
import { responseOf, type ApiResponse, type Failure } from '@/common/reply'
import { currentUser } from '@/common/signIn/user'
import { useTapGuard } from '../lists/useTapGuard'
import { latestResult } from '../latestResult'

/** A line of a cart, independent of the server. */
export interface LineInCart extends CartLine {
  /** The minimum quantity of an order. */
  minimum?: number
  /** The available delivery methods. Default: parcel. */
  delivery?: string
}
export interface ShopInCart extends CartShop {
  address?: string
  products: LineInCart[]
}

/** The requests of the server that stores the cart. */
interface CartServer {
  list: (userId: string) => ApiResponse<ShopInCart[] | null>
  setCount: (userId: string, line: LineInCart, count: number, before: number) => ApiResponse<unknown>
  remove: (userId: string, lines: LineInCart[]) => ApiResponse<unknown>
  onRemoved?: () => unknown
}

const idOf = ({ id }: LineInCart) => id

/** The signed-in user's cart. */
export function useCart(server: CartServer) {
  const cart = reactive({
    /** Empty for a guest. */
    userId: '',
    /** Undefined until the list has loaded, null if the server returned none. */
    shops: undefined as ShopInCart[] | null | undefined,
    /** Why the list could not be loaded, if there is no older one to show. */
    failed: undefined as Failure | undefined,
  })
  /** Quantities by line id that the server has not confirmed yet. */
  const pendingCounts = new Map<string, number>()
  const linesOf = (shops: typeof cart.shops) => shops?.flatMap(({ products }) => products) ?? []
  const findLine = (id: string) => linesOf(cart.shops).find((line) => line.id === id)

  /** Number of changes on other pages. */
  let changes = 0
  // Discard the list: until it has reloaded, it would still contain ordered goods, and added ones would move its lines.
  useEvent('cartChanged', () => {
    changes++
    cart.shops = undefined
  })

  const guardTaps = useTapGuard()
  const latest = latestResult(() => JSON.stringify([changes, cart.shops, [...pendingCounts]]))

  /**
   * Loads the cart. The old list stays visible until the new one has arrived, unless it belongs to another user.
   */
  async function load() {
    const { userId = '' } = currentUser() ?? {}
    if (userId !== cart.userId) cart.shops = undefined
    cart.userId = userId
    cart.failed = userId ? undefined : { reason: 'signedOut', message: signInFirst }
    if (!userId) return

    const result = await latest(() => server.list(userId))
    if (!result) return
    const { reply, failure } = result
    if (reply) {
      const shops = reply.data?.filter(({ products }) => products?.length) ?? null
      guardTaps(linesOf(cart.shops).map(idOf), linesOf(shops).map(idOf))
      cart.shops = shops
      for (const [id, count] of pendingCounts) setShown(id, count)
    } else if (!cart.shops) cart.failed = failure
  }

  function setShown(id: string, count: number) {
    const line = findLine(id)
    if (line) line.count = count
  }

  /**
   * Shows the quantity immediately. Requests are sent one at a time, the last with the latest quantity. A refused
   * quantity is reverted, and the cart reloaded: the line may have been ordered on another phone, or be sold out.
   */
  async function setCount(line: LineInCart, count: number) {
    const { id, count: before } = line
    const isRunning = pendingCounts.has(id)
    pendingCounts.set(id, count)
    setShown(id, count)
    if (isRunning) return

    let confirmed = before
    let isRefused = false
    for (let next = count; next !== confirmed; next = pendingCounts.get(id) ?? confirmed) {
      const reply = await responseOf(server.setCount(cart.userId, line, next, confirmed))
      if (reply?.success) confirmed = next
      else if (pendingCounts.get(id) === next) {
        pendingCounts.set(id, confirmed)
        if (reply) {
          void toast(reply.message)
          isRefused = true
        }
      }
    }
    pendingCounts.delete(id)
    setShown(id, confirmed)
    if (isRefused) await load()
  }

  async function remove(lines: LineInCart[]) {
    const removedIds = new Set(lines.map(({ id }) => id))
    showLoading('删除中...')
    const reply = await responseOf(server.remove(cart.userId, lines))
    hideLoading()
    if (!reply) return
    void toast(reply.message)
    if (!reply.success) return

    cart.shops = cart.shops
      ?.map((shop) => ({ ...shop, products: shop.products.filter(({ id }) => !removedIds.has(id)) }))
      .filter(({ products }) => products.length)
    void server.onRemoved?.()
  }

  return Object.assign(cart, { load, setCount, remove })
}
