import { useApi } from '@/common/api/endpoint'
import { purchasingApi, type PurchaseCartLine, type PurchaseCartShop } from '@/common/api/purchasing'
import { goodsKinds, type GoodsKind } from '@/common/goods/goodsKinds'
import { removeOrderedLines } from '@/common/cart/orderedLines'
import { useApp } from '@/common/services'
import { useCart, type LineInCart, type ShopInCart } from '@/components/cart/useCart'

const readLine = (line: PurchaseCartLine): LineInCart => ({
  id: line.repositoryId,
  product_id: line.productId,
  image_url: line.productImage,
  product_name: line.productName,
  product_detail_group_name: line.repositoryName,
  price: line.repositoryPrice,
  count: line.cartCount,
  kcount: line.repositoryCount,
  canBuy: line.status,
  is_one: 2,
  // 0 means no minimum.
  minimum: line.buyMinQuantity || undefined,
  delivery: line.deliveryType,
})

const readShop = ({ shopId, shopName, shopAddr, productList }: PurchaseCartShop): ShopInCart => ({
  shop_id: shopId,
  name: shopName,
  address: shopAddr,
  products: (productList ?? []).map(readLine),
})

/** The purchase cart of a franchise store, for one kind of goods. */
export function usePurchaseCart(kind: GoodsKind) {
  const app = useApp()
  const api = useApi(purchasingApi)
  const cart = useCart({
    async list(id) {
      await removeOrderedLines(app, 'purchase')
      const reply = await api.listPurchaseCart({ id, productType: goodsKinds[kind].cart })
      return reply.success ? { ...reply, data: (reply.data?.shopInfoList ?? []).map(readShop) } : reply
    },
    setCount: (userId, { id: repositoryId, product_id: productId }, count) => {
      const shop = cart.shops?.find(({ products }) => products.some(({ id }) => id === repositoryId))
      return api.updatePurchaseGoodsCart({
        count,
        productId,
        repositoryId,
        shopId: shop?.shop_id ?? '',
        userId,
      })
    },
    remove: (userId, lines) =>
      api.removePurchaseGoodsCart({ userId, repositoryIds: lines.map(({ id }) => id) }),
  })
  return cart
}
