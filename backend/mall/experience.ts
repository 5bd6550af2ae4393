import type { ExperienceStore } from '../../src/common/api/experience'
import { isOpen, shopAddress } from '../records/catalogue/shops'
import { mall, ok } from '../servers'

/** People can visit the shops where they can also fetch what they have bought. */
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
