import { mealsOf } from '../../backend/meal/records'
import type { World } from '../../backend/records/world'
import { tour } from '../../tests/tour/tour'

/** The shopper's latest order of a kind. */
const orderOf = (wanted: string) => (world: World) => ({
  buyOrderNo:
    mealsOf(world).orders.find(({ kind, user }) => kind === wanted && user.name === 'shopper')?.number ?? '',
})

tour({
  'home/index': 'shopper',
  'home/search': 'shopper',
  'home/shopDetails?shopId=7101': 'shopper',
  'home/dishesMenu?shopId=7101': 'shopper',
  'home/shopInfo?shopId=7101': 'shopper',
  'home/shopPhotos?shopId=7101': 'shopper',
  'home/payBill?shopId=7101': 'shopper',
  'home/recharge?shopId=7101': 'shopper',
  'home/buyMealCoupon?shopId=7101': 'shopper',
  'payresult/success?buyOrderNo=1&type=1': 'shopper',
  'payresult/error': 'shopper',
  'buyOrder/index': 'shopper',
  'rechargeorder/index': 'shopper',
  'mealRollBuyOrder/index': 'shopper',
  'buyOrder/details/index': { as: 'shopper', query: orderOf('TO_BUY_ORDER') },
  'rechargeorder/details/index': { as: 'shopper', query: orderOf('RECHARGE_ORDER') },
  'mealRollBuyOrder/details/index': { as: 'shopper', query: orderOf('BUY_COUPON_ORDER') },
})
