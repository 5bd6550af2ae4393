import { addressOf, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { promotionMarketApi, type MarketGoods } from '@/common/api/promotionMarket'
import { useApp } from '@/common/services'
import { useSubmit } from '../useSubmit'

export const videoPage = '/pages_promotion/components/FloatingWindowVideo/FullScreenVideo'

/**
 * Opens the page or the video of market goods. While the market is closed, shows a toast instead. `replace`: the new
 * page replaces the current one.
 */
export function useGoodsOpening({ replace = false } = {}) {
  const api = useApi(promotionMarketApi)
  const { $common } = useApp()

  return useSubmit(async ({ id, shopId, name, videoUrl, isSale }: MarketGoods, kind: 'video' | 'goods') => {
    const reply = await api.queryIsBuyTime()
    if (!reply.success || !reply.data) return toast(reply.message)
    if (isSale === 2) return toast('购买已结束', { duration: 2000 })
    const address =
      kind === 'video' && videoUrl
        ? addressOf(videoPage, { shopId, id })
        : addressOf('/pages_promotion/goodsDetail/goodsDetail', { id, name })
    $common.routerJump(address, replace ? 'redirectTo' : 'navigateTo')
  })
}
