import { tour } from './tour'

tour('pages_one', {
  'seeding?id=101&name=水果': 'guest',
  'purchasingOrder/index': 'franchise',
})
