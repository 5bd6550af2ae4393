import { tour } from '../../tests/tour/tour'

tour({
  'index?shopId=501': 'shopper',
  myCoupon: 'shopper',
})
