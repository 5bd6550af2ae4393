import { quickMarketOrder, storeOrder } from './records'
import { tour } from './tour'

tour('pages_aprilEdition', {
  'quickMarket/index?shopId=502': 'franchise',
  'quickMarket/orderDtails': { as: 'franchise', handed: quickMarketOrder },
  'quickMarket/deliverGoods': {
    as: 'franchise',
    handed: (world) => ({ ...storeOrder(world, 4), type: 2 }),
  },
})
