import { marketOf } from '../../../backend/promotion/marketOf'
import type { World } from '../../../backend/records/world'
import { tour } from '../../../tests/tour/tour'

function stored(world: World) {
  const { id, of, enterprise, unit } = marketOf(world).enterprises.find(({ id }) => id === '7505')!.goods[0]!
  return {
    productId: id,
    productName: of.name,
    image_url: of.pictures[0]!,
    shopName: enterprise.shop.name,
    price: '30.00',
    possessNumber: 5,
    cansellNumber: 40,
    boxNum: 10,
    spec_text: unit,
  }
}
function pickUp(world: World) {
  const { id, number, goods, count } = marketOf(world).pickUps.find(({ state }) => state === 1)!
  const { name: product_name, pictures } = goods.of
  const fields = { product_id: goods.id, product_name, image_url: pictures[0]!, unit_price: '30.00' }
  return { ...fields, id, delisting_number: count, serial_number: number }
}
const numberOf = (world: World) => marketOf(world).pickUps.find(({ state }) => state === 2)!.number

tour({
  list: 'promoter',
  apply: { as: 'promoter', handed: stored },
  shopPickDetail: {
    as: 'promoter',
    handed: (world) => ({
      success: true,
      pickNum: 20,
      shopName: stored(world).productName,
      pickPrice: '30.00',
    }),
  },
  recordList: 'promoter',
  shopPickOrder: 'promoter',
  detail: { as: 'promoter', query: (world) => ({ serialNumber: numberOf(world) }) },
  cancelApply: { as: 'promoter', handed: pickUp },
})
