import { quickMarketOrder, storeOrder } from '../../tests/tour/records'
import { tour } from '../../tests/tour/tour'

tour({
  'quickMarket/index?shopId=502': 'franchise',
  'quickMarket/orderDtails': { as: 'franchise', handed: quickMarketOrder },
  'quickMarket/deliverGoods': {
    as: 'franchise',
    handed: (world) => ({ ...storeOrder(world, 4), type: 2 }),
  },
})
