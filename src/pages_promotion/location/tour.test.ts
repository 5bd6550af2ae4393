import { tour } from '../../../tests/tour/tour'

const address = {
  id: '301',
  user_id: '61004',
  name: '陈启明',
  phone: '13800000004',
  province: '浙江省',
  city: '杭州',
  county: '',
  detailed: '文三路478号华星时代广场A座1202',
  is_default: true,
}

tour({
  change: { as: 'promoter', handed: () => ({ address }) },
  addLocation: 'promoter',
  editLocation: { as: 'promoter', handed: () => address },
})
