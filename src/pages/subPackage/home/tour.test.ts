import { tour } from '../../../../tests/tour/tour'

tour({
  location: 'guest',
  pointsMall: 'guest',
  receiveDiscountCoupons: 'guest',
  'notices/index': 'newcomer',
  'notices/noticeDetail': {
    as: 'shopper',
    handed: () => ({ title: '春节不打烊', ctime: '2026-01-20 16:16', infos: '<p>照常发货</p>' }),
  },
  bestCountryside: 'guest',
  pepper: 'guest',
  searchGoodsOrShop: 'shopper',
  shopExperience: 'shopper',
  // Whether the applicants are visible depends on the topic.
  'leafEatingGrass/franchise': { as: 'guest', except: 'with its main response alone' },
  'leafEatingGrass/join': 'shopper',
  'leafEatingGrass/goodsList': 'guest',
  'seedingNav?id=1': 'guest',
})
