import { tour } from '../../../tests/tour/tour'

tour({
  bindCard: 'newcomer',
  baseInfo: 'applicant',
})
