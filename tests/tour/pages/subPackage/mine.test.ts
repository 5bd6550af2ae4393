import { tour } from '../../tour'

tour('pages/subPackage/mine', {
  'feedBack/index': 'shopper',
  'feedBack/success': 'shopper',
  info: 'shopper',
  'setting/index': 'shopper',
  'setting/password': 'shopper',
  'setting/cancellation/reason': 'newcomer',
  'setting/cancellation/cancellationNotice': 'newcomer',
  'setting/cancellation/verification': 'newcomer',
  'setting/aboutWe': 'shopper',
  'setting/bindCard': 'promoter',
  'setting/editBankCard': 'franchise',
  'setting/realNameVerify': 'shopper',
  'setting/setColor': 'shopper',
})
