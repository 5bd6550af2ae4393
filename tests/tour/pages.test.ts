import { tour } from './tour'

tour('pages', {
  guideAd: 'guest',
  home: 'shopper',
  seeding: 'guest',
  shopCart: 'shopper',
  index: 'shopper',
})
