import { tour } from '../../tests/tour/tour'

tour({
  index: 'promoter',
  fastSellingOrder: 'promoter',
  orderInfo: {
    as: 'promoter',
    query: ({ quickSales }) => ({ id: quickSales.purchases[0]!.sales[0]!.shops[0]!.serialNumber }),
  },
  purchasePendingOrder: 'promoter',
  purchaseOrderDetail: {
    as: 'promoter',
    query: ({ quickSales }) => ({ id: quickSales.purchases[0]!.made.serialNumber }),
  },
})
