import { tour } from '../../tests/tour/tour'

tour({
  'seeding?id=101&name=水果': 'guest',
  'purchasingOrder/index': 'franchise',
})
