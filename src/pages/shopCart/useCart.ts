import { reactive } from 'vue'
import { hideLoading, showLoading, toast } from '@/kit'
import { cartApi, type CartLine, type CartShop } from '@/common/api/cart'
import { useApi } from '@/common/api/endpoint'
import { renewCartBadge } from '@/common/cartBadge'
import { heard, type Failure } from '@/common/reply'
import { useApp } from '@/common/services'
import { getStored } from '@/common/stored'
import { linesToRemove } from './checkout'

/** The cart of whoever is signed in. */
export function useCart() {
  const app = useApp()
  const api = useApi(cartApi)
  const cart = reactive({
    /** Empty for a guest. */
    userId: '',
    /** Undefined until a list has come; the server may have none. */
    shops: undefined as CartShop[] | null | undefined,
    /** Why the list did not come, when there is no former one to show. */
    failed: undefined as Failure | undefined,
  })
  /** Quantities that the server has not answered for yet, by line. */
  const wanted = new Map<string, number>()
  const findLine = (id: string) =>
    cart.shops?.flatMap(({ products }) => products).find((line) => line.id === id)

  let asked = 0

  /** The former list stays on the screen until the new one is there, unless it was somebody else's. */
  async function load() {
    const ask = ++asked
    const { userId = '' } = getStored('userInfo') || {}
    if (userId !== cart.userId) cart.shops = undefined
    cart.userId = userId
    cart.failed = undefined
    if (!userId) return

    const { reply, failure } = await heard(api.getCartGoods({ selectedGids: '', userId }))
    if (ask !== asked) return
    if (reply) {
      cart.shops = reply.data?.filter(({ products }) => products?.length) ?? null
      for (const [id, count] of wanted) setShown(id, count)
    } else if (!cart.shops) cart.failed = failure
  }

  function setShown(id: string, count: number) {
    const line = findLine(id)
    if (line) line.count = count
  }

  /**
   * Shows the quantity at once. One request at a time tells the server, the last one what was wanted last; what it
   * refuses is taken back.
   */
  async function setCount({ id, count: before }: CartLine, count: number) {
    const isRunning = wanted.has(id)
    wanted.set(id, count)
    setShown(id, count)
    if (isRunning) return

    let kept = before
    for (let next = count; next !== kept; next = wanted.get(id) ?? kept) {
      const reply = await api.modifyCartGoodsCount({
        userId: cart.userId,
        repositoryId: id,
        beforeCount: kept,
        afterCount: next,
      })
      if (reply?.success) kept = next
      else if (wanted.get(id) === next) {
        wanted.set(id, kept)
        if (reply) void toast(reply.message)
      }
    }
    wanted.delete(id)
    setShown(id, kept)
  }

  async function remove(lines: CartLine[]) {
    const gone = linesToRemove(lines)
    showLoading()
    const reply = await api.removeCartGoods({ userId: cart.userId, repositoryInfo: JSON.stringify(gone) })
    hideLoading()
    if (!reply) return
    void toast(reply.message)
    if (!reply.success) return

    const isLeft = ({ id }: CartLine) => !gone.some(({ repositoryId }) => repositoryId === id)
    cart.shops = cart.shops
      ?.map((shop) => ({ ...shop, products: shop.products.filter(isLeft) }))
      .filter(({ products }) => products.length)
    void renewCartBadge(app)
  }

  return Object.assign(cart, { load, setCount, remove })
}
