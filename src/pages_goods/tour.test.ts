import { purchaseOffer } from '../../tests/tour/records'
import { tour } from '../../tests/tour/tour'

tour({
  'comment?id=10001': 'guest',
  'detail?id=10001': 'shopper',
  'classify/zone': { as: 'guest', handed: () => ({ id: '101', name: '专区' }) },
  shopdetail: { as: 'franchise', handed: purchaseOffer },
  HotSelling: 'guest',
  UpNew: 'guest',
  flashSaleGoodsList: { as: 'guest', query: ({ flashSales }) => ({ activityId: flashSales.all[0]!.id }) },
  ownPage: { as: 'guest', stored: () => ({ richText: '<p>活动规则</p>' }) },
})
