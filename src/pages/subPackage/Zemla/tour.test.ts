import { tour } from '../../../../tests/tour/tour'

tour({
  videoDetail: 'shopper',
  'newsDetail?id=701': 'shopper',
})
