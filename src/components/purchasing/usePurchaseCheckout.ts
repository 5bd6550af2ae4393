import { addressOf, hideLoading, showLoading, type OpenMethod } from '@/kit'
import { goodsKinds, type GoodsKind } from '@/common/goods/goodsKinds'
import type { OrderSkuData } from '@/common/orders/skuData'
import { useApp } from '@/common/services'
import { setStored } from '@/common/stored'
import { useLeaveLater } from '../useLeaveLater'

type Chosen = Pick<OrderSkuData, 'type' | 'skuData' | 'buyMinQuantity'>

/**
 * Returns a function that opens the order confirmation for the selected goods of a franchise store. `discounted` kinds
 * are shown with the store's discount there.
 */
export function usePurchaseCheckout(discounted: GoodsKind[] = ['green']) {
  const { $common } = useApp()
  const leaveLater = useLeaveLater()
  return (kind: GoodsKind, chosen: Chosen, method?: OpenMethod) => {
    setStored('skuData', {
      ...chosen,
      purchaseCart: goodsKinds[kind].cart,
      isPubGoods: '2',
      isFirmGood: true,
    })
    const address = addressOf('/pages_user/order/determineOrder', {
      productType: discounted.includes(kind) ? 0 : undefined,
      redUrl: '/pages_shop/myShop/franchiseStoreTools/purchaseGoods/purchaseOrder',
    })
    showLoading()
    return leaveLater(() => $common.routerJump(address, method), 500).finally(hideLoading)
  }
}
