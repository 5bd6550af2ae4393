import { tour } from '../../tour'

tour('pages/subPackage/mine', {
  'setting/index': 'shopper',
  'setting/setColor': 'shopper',
})
