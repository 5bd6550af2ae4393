import { chosenGoods, orderOf } from '../../tests/tour/records'
import { tour } from '../../tests/tour/tour'

tour({
  'my/salesPerformance': 'promoter',
  'my/salesPerformanceDetail': 'promoter',
  'my/accountManage': 'shopper',
  'my/h5Share': 'promoter',
  'order/search': 'shopper',
  'order/quickConsumptionOrder': 'shopper',
  'order/scanConsumptionOrder': {
    as: 'shopper',
    stored: ({ goods }) => {
      const { shopId, skus } = goods.named('烟台红富士苹果')!
      return { qrCodeResult: { shopId, pData: [{ p: skus[0]!.id, n: 2 }] } }
    },
  },
  'order/detail': {
    as: 'merchant',
    handed: (world) => ({ id: orderOf(world, 'merchant', 3).shop.id }),
  },
  'order/refund': {
    as: 'shopper',
    handed: (world) => ({ orderId: orderOf(world, 'shopper', 3).shop.id }),
  },
  'order/payH5': { as: 'shopper', stored: () => ({ kelvoAppPayUrl: 'https://cashier.example/pay' }) },
  'order/webLogistics': 'shopper',
  'order/evaluation': {
    as: 'shopper',
    handed: (world) => ({ orderId: orderOf(world, 'shopper', 5).shop.id }),
  },
  'order/evaluateOk': 'shopper',
  'order/determineOrder': { as: 'shopper', stored: (world) => ({ skuData: chosenGoods(world) }) },
  'order/userDetail': {
    as: 'shopper',
    handed: (world) => ({ orderId: [orderOf(world, 'shopper', 4).shop.id] }),
  },
  'WxDldApp/WxDldApp': 'shopper',
  'unionPay/unionPay': {
    as: 'shopper',
    query: (world) => ({ orderId: orderOf(world, 'shopper', 0).order.number }),
  },
  'unionPay/unionPay?isOrder=true': 'shopper',
  'unionPay/lifeUnionPay?item={}': 'shopper',
})
