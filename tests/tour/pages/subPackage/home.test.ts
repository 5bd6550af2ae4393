import { tour } from '../../tour'

tour('pages/subPackage/home', {
  searchGoodsOrShop: 'shopper',
  'seedingNav?id=1': 'guest',
})
