import { purchaseOf, suppliedGoods } from '../../../../tests/tour/records'
import { tour } from '../../../../tests/tour/tour'

tour({
  supplierShop: 'supplier',
  supplierShopDetail: { as: 'supplier', handed: suppliedGoods },
  supplierOrder: 'supplier',
  supplierOrderDetail: {
    as: 'supplier',
    handed: (world) => ({ serialNumber: purchaseOf(world, 4).serialNumber }),
  },
  deliverGoods: {
    as: 'supplier',
    handed: (world) => purchaseOf(world, 3),
  },
})
