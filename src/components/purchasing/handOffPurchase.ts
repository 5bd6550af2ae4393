import { addressOf, hideLoading, showLoading, type OpenMethod } from '@/kit'
import { goodsKinds, type GoodsKind } from '@/common/goods/goodsKinds'
import type { Services } from '@/common/services'
import type { OrderSkuData } from '@/common/orders/skuData'
import { setStored } from '@/common/stored'

/** Goes on to the order of what a franchise store has chosen. */
export async function handOffPurchase(
  { $common }: Services,
  kind: GoodsKind,
  chosen: Pick<OrderSkuData, 'type' | 'skuData' | 'buyMinQuantity'>,
  method?: OpenMethod,
) {
  setStored('skuData', { ...chosen, isPubGoods: '2', isFirmGood: true })
  showLoading()
  await new Promise((done) => setTimeout(done, 500))
  hideLoading()
  const address = addressOf('/pages_user/order/determineOrder', {
    productType: goodsKinds[kind].isDiscounted ? 0 : undefined,
    redUrl: '/pages_shop/myShop/franchiseStoreTools/purchaseGoods/purchaseOrder',
  })
  $common.routerJump(address, method)
}
