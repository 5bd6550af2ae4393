import { storeOrder } from './records'
import { tour } from './tour'

tour('pages_aprilEdition', {
  'quickMarket/deliverGoods': {
    as: 'franchise',
    handed: (world) => ({ ...storeOrder(world, 4), type: 2 }),
  },
})
