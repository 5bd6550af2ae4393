import { tour } from '../../tests/tour/tour'

tour({
  guideAd: 'guest',
  // The companies are only shown beside the flash sale.
  home: { as: 'shopper', except: 'with null for lists' },
  seeding: 'guest',
  shopCart: 'shopper',
  index: 'shopper',
})
