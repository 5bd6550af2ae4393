import { tour } from '../../../tests/tour/tour'

tour({
  index: 'merchant',
  info: 'merchant',
  'editShopInfo/servicePhone': 'merchant',
  'editShopInfo/sendMsg': 'merchant',
  'editShopInfo/editorPhone': { as: 'merchant', handed: () => ({ proved: true }) },
  'editShopInfo/savePos': {
    as: 'merchant',
    handed: () => ({ province: '山东省', city: '烟台市', county: '栖霞市', street: '果都路18号' }),
  },
  'shopCart/index?productType=1': 'franchise',
})
