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

/** Goods and shops, and all that the mall shows and users keep of them. */
export function createCatalogue() {
  const now = Date.now()
  const goods = createGoods()
  return {
    goods,
    shops: createShops(),
    /** Queries of the goods page that codes and links stand for, by their key. */
    shareKeys: new Map([
      [
        'zhigong',
        `id=${goods.named('椴树雪蜜')?.id}&salesmanId=1004&productType=3&shareIdentity=1&salesModeId=1`,
      ],
    ]),
    /** How things are shared: 2 by codes and cards of the mini program, 1 by the web site, 3 by a page that greets new friends. */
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
