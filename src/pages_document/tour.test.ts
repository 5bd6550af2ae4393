import { tour } from '../../tests/tour/tour'

tour({
  serviceAgreement: 'guest',
  signManagement: { as: 'applicant', handed: () => ({ id: '601', companyName: '江畔花坊' }) },
  foodSafetyRegulations: 'guest',
  privacyManagement: 'shopper',
  supportBank: 'guest',
  paymentByAgreement: 'guest',
})
