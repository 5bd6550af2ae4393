/*
 * Serves the home tab: banners, navigation, recommended goods, a few shops, theme areas and the
 * popup. Most of it is passed on from the world's homeContent, while the recommendations are
 * worked out from the listed goods on each request.
 */
import type { Company } from '../../src/common/api/home'
import { openPaths } from '../../src/common/api/openPaths'
import { oneOf, unused } from '../accepts'
import { form, json, listPage, mall, mall2, ok, okText } from '../servers'
import { goodsCard, listed } from './goodsViews'

/** Content of the home tab. */

mall2.post(openPaths.content.listLinks, (c) =>
  ok(c, form(c).type === '7' ? c.var.world.homeContent.banners : []),
)

mall2.post(openPaths.content.listNavigation, unused({ type: oneOf(68) }), (c) =>
  ok(c, c.var.world.homeContent.navigation.slice(0, Number(form(c).count ?? 20))),
)

/** Recommended goods, in a mixed order of all categories. */
mall2.post(
  '/api/common/product/chtarrowYMGoods',
  unused({ cityName: oneOf(''), salesMode: oneOf(7) }),
  (c) => {
    const { pageNum, pageSize } = form(c)
    const all = listed(c.var.world).filter(({ productType }) => productType === 0)
    const step = 37
    // Takes every 37th of the goods, then starts again one further on: 100 goods come out as 0,
    // 37, 74, 1, 38, 75 and so on. The order is fixed, not random, so successive pages fit
    // together as long as the goods stay the same. With 37 goods or fewer nothing moves.
    const mixed = Array.from({ length: step }, (_, start) =>
      all.filter((_, index) => index % step === start),
    ).flat()
    return ok(c, listPage(mixed.map(goodsCard), pageNum, pageSize))
  },
)

mall.post('/api/common/manufacturer/listHomePageManufacturer', (c) =>
  ok(
    c,
    c.var.world.shops.all.slice(2, 7).map(({ id, logo, name, phone }): Company => ({
      id,
      shopId: id,
      logoUrl: logo,
      name,
      contactPhone: phone,
    })),
  ),
)

mall.post('/api/common/home/page/query/theme-area', json, (c) => okText(c, c.var.world.homeContent.areas))

mall.post('/api/common/home/page/ad/popup', json, (c) => okText(c, c.var.world.homeContent.ad))
