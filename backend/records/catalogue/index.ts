import { createCarts } from './carts'
import { createCollections } from './collections'
import { createComments } from './comments'
import { createCoupons } from './coupons'
import { createFeed } from './feed'
import { createFlashSales } from './flashSales'
import { createGoods } from './goods'
import { createHomeContent } from './homeContent'
import { createNotices } from './notices'
import { createShops } from './shops'

/** Goods and shops, and everything that the mall and its users store about them. */
export function createCatalogue() {
  const now = Date.now()
  const goods = createGoods()
  return {
    goods,
    shops: createShops(),
    /** Queries of the goods page behind short keys in codes and links. */
    shareKeys: new Map([
      [
        'zhigong',
        `id=${goods.named('椴树雪蜜')?.id}&salesmanId=1004&productType=3&shareIdentity=1&salesModeId=1`,
      ],
    ]),
    /**
     * How pages are shared: 2 as mini program codes and cards, 1 with the web site, 3 with a landing page for new
     * users.
     */
    shareChoice: 2,
    comments: createComments(now),
    flashSales: createFlashSales(goods),
    coupons: createCoupons(now),
    carts: createCarts(goods),
    collections: createCollections(goods),
    homeContent: createHomeContent(goods),
    notices: createNotices(now),
    feed: createFeed(now),
  }
}
