import { tour } from '../../tour'

tour('pages/subPackage/Zemla', {
  videoDetail: 'shopper',
  'newsDetail?id=701': 'shopper',
})
