import { tour } from '../../tests/tour/tour'

tour({
  // The topic decides whether others may see who has applied.
  'Franchise?id=0': { as: 'shopper', except: 'with its main response alone' },
  'join?type=1': 'shopper',
  goodsList: 'guest',
})
