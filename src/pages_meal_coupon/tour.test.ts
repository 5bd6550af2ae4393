import { mealsOf } from '../../backend/meal/mealsOf'
import type { World } from '../../backend/records/world'
import { tour } from '../../tests/tour/tour'

/** Returns the number of the shopper's latest order of this kind. */
const orderOf = (wanted: string) => (world: World) => ({
  buyOrderNo:
    mealsOf(world).orders.find(({ kind, user }) => kind === wanted && user.name === 'shopper')?.number ?? '',
})

const batch = () => ({
  buyOrderNo: 'MC1',
  type: 'BUY_COUPON_ORDER',
  shopId: '7101',
  shopName: '湖边小馆',
  productId: 'P7101',
  mealTicketPrice: 10,
  mealTicketNum: 5,
  mealTicketValue: 50,
})

tour({
  'home/index': 'shopper',
  'home/search': 'shopper',
  'home/shopDetails?shopId=7101': 'shopper',
  'home/dishesMenu?shopId=7101': 'shopper',
  'home/shopInfo?shopId=7101': 'shopper',
  // An album without photos offers nothing to continue with.
  'home/shopPhotos?shopId=7101': { as: 'shopper', except: 'without data' },
  'home/payBill?shopId=7101': 'shopper',
  'home/recharge?shopId=7101': 'shopper',
  'home/buyMealCoupon?shopId=7101': 'shopper',
  'paymentforPay/index?shopId=7101': 'shopper',
  'payment/paymentRecord': 'shopper',
  'my/index': 'shopper',
  'my/collect': 'shopper',
  'my/collectSearch': 'shopper',
  'own/own_coupon': 'shopper',
  'own/own_coupon_info?shopId=7101': 'shopper',
  'own/own_coupon_share': { as: 'shopper', handed: batch },
  'own/own_coupon_publish': { as: 'shopper', handed: batch },
  'own/action_schedule/action_schedule': 'shopper',
  'account/index': 'shopper',
  'account/accountInfo': 'shopper',
  'account/integral': 'shopper',
  // The server lists restaurants with income and with stored money together, and their amounts tell them apart.
  'account/paymentWithdraw': { as: 'shopper', except: 'without amounts' },
  'account/paymentWithdrawInfo': {
    as: 'shopper',
    handed: () => ({ id: '7101', shopId: '7101', shopName: '湖边小馆', paymentAmount: 180 }),
  },
  'account/withdrawRecord': 'shopper',
  'account/paymentWithdrawDetail': { as: 'shopper', except: 'without amounts' },
  'account/couponBankcardInfo': 'shopper',
  'account/couponBankcard': 'shopper',
  'account/couponPassword': 'shopper',
  'payresult/success?buyOrderNo=1&type=1': 'shopper',
  'payresult/error': 'shopper',
  'buyOrder/index': 'shopper',
  'rechargeorder/index': 'shopper',
  'mealRollBuyOrder/index': 'shopper',
  'buyOrder/details/index': { as: 'shopper', query: orderOf('TO_BUY_ORDER') },
  'rechargeorder/details/index': { as: 'shopper', query: orderOf('RECHARGE_ORDER') },
  'mealRollBuyOrder/details/index': { as: 'shopper', query: orderOf('BUY_COUPON_ORDER') },
})
