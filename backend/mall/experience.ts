import type { ExperienceStore } from '../../src/common/api/experience'
import { isOpen, shopAddress } from '../records/catalogue/shops'
import { mall, ok } from '../servers'

/** Shops that customers can visit, for example to collect their orders. */
mall.post('/vrelSysConfig/storeExperience', (c) =>
  ok(
    c,
    c.var.world.shops.all
      .filter((shop) => isOpen(shop) && shop.delivery.includes('1'))
      .map((shop): ExperienceStore => ({
        shopImages: shop.logo,
        shopName: shop.name,
        shopAddr: shopAddress(shop),
        lng: shop.longitude,
        lat: shop.latitude,
      })),
  ),
)
