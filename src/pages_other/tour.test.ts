import { tour } from '../../tests/tour/tour'

tour({
  'address/changeAddress': {
    as: 'shopper',
    handed: () => ({ payStatus: 1, orderId: '', addreess: '', consigneeName: '', consigneePhone: '' }),
  },
  'address/manage': 'shopper',
  'address/add': 'shopper',
  'address/edit': { as: 'shopper', handed: ({ addresses }) => addresses.of('1001')[0] },
  noNetwork: 'guest',
  feedBack: 'guest',
  feedBackSuccess: 'guest',
  'searchStoreGoods?shopId=501': 'guest',
  'shop?shopId=501': 'shopper',
  'storeInformation?shopId=501': 'shopper',
  'AllwebView/AllwebView?url=https://example.com/': 'guest',
  'orderCompany?shopId=7505&productId=710065': 'promoter',
  companyList: 'promoter',
  openPublicAccount: 'promoter',
  paySuccess: { as: 'shopper', handed: () => ({ payt: 2, price: '29.90' }) },
})
