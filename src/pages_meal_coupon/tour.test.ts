import { tour } from '../../tests/tour/tour'

tour({
  'home/index': 'shopper',
  'home/search': 'shopper',
  'home/shopDetails?shopId=7101': 'shopper',
  'home/dishesMenu?shopId=7101': 'shopper',
  'home/shopInfo?shopId=7101': 'shopper',
  'home/shopPhotos?shopId=7101': 'shopper',
})
