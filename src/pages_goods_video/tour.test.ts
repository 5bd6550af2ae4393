import { goodsVideo } from '../../tests/tour/records'
import { tour } from '../../tests/tour/tour'

tour({
  single_video: { as: 'shopper', stored: (world) => ({ goodsVideo: goodsVideo(world) }) },
  'multi_video?shopId=501': 'shopper',
  // The open specification sheet depends on a second response.
  'detail?id=10001&skuShow=1': { as: 'shopper', except: 'with its main response alone' },
})
