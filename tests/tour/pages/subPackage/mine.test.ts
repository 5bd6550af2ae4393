import { tour } from '../../tour'

tour('pages/subPackage/mine', {
  'feedBack/index': 'shopper',
  'feedBack/success': 'shopper',
  'setting/index': 'shopper',
  'setting/bindCard': 'promoter',
  'setting/editBankCard': 'franchise',
  'setting/realNameVerify': 'shopper',
  'setting/setColor': 'shopper',
})
