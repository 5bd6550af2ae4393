import { tour } from '../../tests/tour/tour'

tour({
  // The topic determines whether applicants are visible to others.
  'Franchise?id=0': { as: 'shopper', except: 'with its main response alone' },
  'join?type=1': 'shopper',
  goodsList: 'guest',
})
