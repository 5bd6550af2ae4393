import { refundWish } from '../../tests/tour/records'
import { tour } from '../../tests/tour/tour'

tour({
  'account/index': 'merchant',
  'account/moveOut': 'merchant',
  'account/detail': 'merchant',
  'account/bankInfo': 'merchant',
  'account/bindBank': 'newcomer',
  'after_sales_serveice/sales_service_details': {
    as: 'shopper',
    query: ({ afterSales, users }) => ({ id: afterSales.of(users.byId('1001')!)[0]!.number }),
  },
  'after_sales_serveice/refound': { as: 'shopper', handed: (world) => refundWish(world) },
})
