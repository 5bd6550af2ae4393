import { tour } from '../../tour'

tour('pages/subPackage/home', {
  location: 'guest',
  pointsMall: 'guest',
  receiveDiscountCoupons: 'guest',
  searchGoodsOrShop: 'shopper',
  shopExperience: 'shopper',
  'seedingNav?id=1': 'guest',
})
