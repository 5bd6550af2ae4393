import { tour } from './tour'

tour('pages_document', {
  serviceAgreement: 'guest',
  foodSafetyRegulations: 'guest',
  privacyManagement: 'shopper',
  supportBank: 'guest',
  paymentByAgreement: 'guest',
})
