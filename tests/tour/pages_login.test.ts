import { tour } from './tour'

tour('pages_login', {
  index: 'guest',
  agree: 'guest',
  retrieve: 'guest',
  codelogin: 'guest',
  bindPlatform: 'guest',
  byTelAndPsd: 'guest',
})
