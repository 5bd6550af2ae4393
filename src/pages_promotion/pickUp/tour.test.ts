import { marketOf } from '../../../backend/promotion/records'
import type { World } from '../../../backend/records/world'
import { tour } from '../../../tests/tour/tour'

const goods = {
  productId: '710001',
  productName: '五常稻花香大米',
  image_url: '/switches/pictures/rice.png',
  shopName: '青禾粮油',
  price: '30.00',
  possessNumber: 5,
  cansellNumber: 40,
  boxNum: 10,
  spec_text: '袋',
}
const pickUp = {
  id: 'Q1',
  product_id: '710001',
  product_name: '五常稻花香大米',
  image_url: goods.image_url,
  unit_price: '30.00',
  delisting_number: 20,
  serial_number: 'TH1',
}
const numberOf = (world: World) => marketOf(world).pickUps.find(({ state }) => state === 2)!.number

tour({
  list: 'promoter',
  apply: { as: 'promoter', handed: () => goods },
  shopPickDetail: {
    as: 'promoter',
    handed: () => ({ success: true, pickNum: 20, shopName: goods.productName, pickPrice: '30.00' }),
  },
  recordList: 'promoter',
  shopPickOrder: 'promoter',
  detail: { as: 'promoter', query: (world) => ({ serialNumber: numberOf(world) }) },
  cancelApply: { as: 'promoter', handed: () => pickUp },
})
