import { tour } from './tour'

tour('pages_login', {
  index: 'guest',
  agree: 'guest',
  retrieve: 'guest',
})
