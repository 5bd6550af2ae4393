import { addressOf, hideLoading, showLoading, type OpenMethod } from '@/kit'
import { goodsKinds, type GoodsKind } from '@/common/goods/goodsKinds'
import type { OrderSkuData } from '@/common/orders/skuData'
import { useApp } from '@/common/services'
import { setStored } from '@/common/stored'
import { useLeaveLater } from '../useLeaveLater'

type Chosen = Pick<OrderSkuData, 'type' | 'skuData' | 'buyMinQuantity'>

/** Returns a function that opens the order confirmation for the selected goods of a franchise store. */
export function usePurchaseCheckout() {
  const { $common } = useApp()
  const leaveLater = useLeaveLater()
  return (kind: GoodsKind, chosen: Chosen, method?: OpenMethod) => {
    const { cart: purchaseCart, isDiscounted } = goodsKinds[kind]
    setStored('skuData', { ...chosen, purchaseCart, isPubGoods: '2', isFirmGood: true })
    const address = addressOf('/pages_user/order/determineOrder', {
      productType: isDiscounted ? 0 : undefined,
      redUrl: '/pages_shop/myShop/franchiseStoreTools/purchaseGoods/purchaseOrder',
    })
    showLoading()
    return leaveLater(() => $common.routerJump(address, method), 500).finally(hideLoading)
  }
}
