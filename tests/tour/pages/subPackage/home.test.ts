import { tour } from '../../tour'

tour('pages/subPackage/home', {
  location: 'guest',
  searchGoodsOrShop: 'shopper',
  shopExperience: 'shopper',
  'seedingNav?id=1': 'guest',
})
