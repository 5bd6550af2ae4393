import { addressOf, hideLoading, showLoading, wait, type OpenMethod } from '@/kit'
import { goodsKinds, type GoodsKind } from '@/common/goods/goodsKinds'
import type { OrderSkuData } from '@/common/orders/skuData'
import { useApp } from '@/common/services'
import { setStored } from '@/common/stored'

type Chosen = Pick<OrderSkuData, 'type' | 'skuData' | 'buyMinQuantity'>

/** Returns a function that opens the order confirmation for the selected goods of a franchise store. */
export function usePurchaseCheckout() {
  const { $common } = useApp()
  return (kind: GoodsKind, chosen: Chosen, method?: OpenMethod) => {
    const { cart: purchaseCart, isDiscounted } = goodsKinds[kind]
    setStored('skuData', { ...chosen, purchaseCart, isPubGoods: '2', isFirmGood: true })
    const address = addressOf('/pages_user/order/determineOrder', {
      productType: isDiscounted ? 0 : undefined,
      redUrl: '/pages_shop/myShop/franchiseStoreTools/purchaseGoods/purchaseOrder',
    })
    showLoading()
    return wait(500)
      .then(() => $common.routerJump(address, method))
      .finally(hideLoading)
  }
}
