import type { ExperienceStore } from '../../src/common/api/experience'
import { mall, ok } from '../servers'

/** People can visit the shops where they can also fetch what they have bought. */
mall.post('/vrelSysConfig/storeExperience', (c) =>
  ok(
    c,
    c.var.world.shops.all
      .filter(({ delivery }) => delivery.includes('1'))
      .map(({ logo, name, address, longitude, latitude }): ExperienceStore => ({
        shopImages: logo,
        shopName: name,
        shopAddr: address,
        lng: longitude,
        lat: latitude,
      })),
  ),
)
