import { tour } from './tour'

tour('pages_coupon', {
  'index?shopId=501': 'shopper',
  myCoupon: 'shopper',
})
