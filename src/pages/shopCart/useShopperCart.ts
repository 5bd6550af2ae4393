import { cartApi, type CartLine, type CartRemoval } from '@/common/api/cart'
import { useApi } from '@/common/api/endpoint'
import { renewCartBadge } from '@/common/cart/cartBadge'
import { removeOrderedLines } from '@/common/cart/orderedLines'
import { useApp } from '@/common/services'
import { useCart } from '@/components/cart/useCart'

export const linesToRemove = (lines: CartLine[]): CartRemoval =>
  lines.map(({ id, count }) => ({ repositoryId: id, count }))

export function useShopperCart() {
  const app = useApp()
  const api = useApi(cartApi)
  return useCart({
    async list(userId) {
      await removeOrderedLines(app, 'shopping')
      return api.getCartGoods({ selectedGids: '', userId })
    },
    setCount: (userId, { id: repositoryId }, afterCount, beforeCount) =>
      api.modifyCartGoodsCount({ userId, repositoryId, beforeCount, afterCount }),
    remove: (userId, lines) =>
      api.removeCartGoods({ userId, repositoryInfo: JSON.stringify(linesToRemove(lines)) }),
    onRemoved: () => renewCartBadge(app),
  })
}
