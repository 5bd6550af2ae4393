import { tour } from '../../tests/tour/tour'

tour({
  index: 'guest',
  agree: 'guest',
  retrieve: 'guest',
  codelogin: 'guest',
  bindPlatform: 'guest',
  byTelAndPsd: 'guest',
})
