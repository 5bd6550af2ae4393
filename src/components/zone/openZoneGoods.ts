import { addressOf } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { goodsApi } from '@/common/api/goods'
import type { GoodsPreview } from '@/common/goods/goodsCard'
import type { Services } from '@/common/services'

/** Opens the page of goods in the zone. The mall counts the views, except those by way of a friend's link. */
export function openZoneGoods(
  services: Services,
  goods: { id: string; salesmanId?: string; channel?: string | number },
  preview?: GoodsPreview,
) {
  if (goods.salesmanId === undefined) void bindApi(goodsApi, services).countClick({ productId: goods.id })
  services.$common.routerJump(addressOf('/pages_service/goodProductsZone/detail', goods), 'navigateTo', {
    data: preview,
  })
}
