import type { World } from '../../backend/records/world'
import { directOrder, orderOf, refundWish } from '../../tests/tour/records'
import { tour } from '../../tests/tour/tour'

const direct = ({ goods }: World) => ({ id: goods.named('当季新米')!.id, channel: '1' })

tour({
  'goodProductsZone/index': 'promoter',
  'goodProductsZone/search': 'promoter',
  'goodProductsZone/detail': { as: 'shopper', query: direct },
  'goodProductsZone/confirmOrder': {
    as: 'shopper',
    stored: (world) => ({ skuData: directOrder(world) }),
  },
  'goodProductsZone/store?shopId=516': 'shopper',
  'goodProductsZone/storeSearch?shopId=516': 'shopper',
  'goodProductsZone/share': 'promoter',
  'goodProductsZone/shareOfAllProducts?sId=1004': 'shopper',
  'goodProductsZone/shareOfDesignatedProducts': {
    as: 'shopper',
    query: ({ goods }) => ({ scene: `id=${goods.named('当季新米')!.id}&sId=1004&c=2` }),
  },
  customer: 'shopper',
  notice: 'shopper',
  noticeDetail: {
    as: 'shopper',
    handed: (world) => ({
      id: `${orderOf(world, 'shopper', 3).order.number}-paid`,
      title: '订单支付成功',
      infos: '<p>您的订单已支付</p>',
      cTime: '2026-05-20 16:16',
      status: 0,
    }),
  },
  paymentSuccess: { as: 'shopper', stored: () => ({ orderType: 'memberOrder' }) },
  'salesperson/detail?id=1': 'newcomer',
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
