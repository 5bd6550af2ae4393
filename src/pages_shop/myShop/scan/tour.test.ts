import { orderOf } from '../../../../tests/tour/records'
import { tour } from '../../../../tests/tour/tour'

tour({
  sellerRecord: 'merchant',
  recordDetail: {
    as: 'franchise',
    query: ({ orders }) => ({ orderId: orders.all.find(({ offline }) => offline)!.shops[0]!.id }),
  },
  collectionCode: 'merchant',
  verifySell: {
    as: 'merchant',
    query: (world) => ({ orderId: orderOf(world, 'merchant', 4).shop.id }),
  },
})
