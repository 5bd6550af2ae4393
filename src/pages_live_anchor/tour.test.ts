import { tour } from '../../tests/tour/tour'

tour({
  'anchorCenter/createLiveRoom': 'merchant',
  'livereport/index?userId=L5001&nickName=大山果园&message=便宜卖': 'merchant',
})
