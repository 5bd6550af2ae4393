import { tour } from '../../tests/tour/tour'

tour({
  guideAd: 'guest',
  // The companies stand beside the flash sale, or not at all.
  home: { as: 'shopper', except: 'with null for lists' },
  seeding: 'guest',
  shopCart: 'shopper',
  index: 'shopper',
})
