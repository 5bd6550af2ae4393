import { marketOf } from '../../backend/promotion/marketOf'
import { memberIdOf } from '../../backend/records/users'
import type { World } from '../../backend/records/world'
import { tour } from '../../tests/tour/tour'

const goods = 'goodsDetail/goodsDetail?id=710065'
/** The promoter's latest order in delivery, in the format of the order list. */
function order(world: World) {
  const { purchases } = marketOf(world)
  const { number, count, listing } = purchases.findLast(({ delivery }) => delivery?.state === 2)!
  const { enterprise, of } = listing.goods
  return {
    id: number,
    deliveryId: `D${number}`,
    serial_number: number,
    shop_name: enterprise.shop.name,
    product_name: of.name,
    image_url: of.pictures[0]!,
    unit_price: (listing.price / 100).toFixed(2),
    delisting_number: count,
    total_amount: ((listing.price * count) / 100).toFixed(2),
    payment_channel: 34,
  }
}

tour({
  index: 'promoter',
  my: 'promoter',
  [goods]: 'promoter',
  'order/list': 'promoter',
  'order/detail': { as: 'promoter', handed: (world) => ({ ...order(world), logistics_status: 2 }) },
  'confirmOrder/success': 'promoter',
  'thirdStore/thirdStore': 'promoter',
  'thirdStore/detail': {
    as: 'promoter',
    query: (world) => ({ id: marketOf(world).gifts[0]!.id }),
  },
  'releaseManagement/releaseManagement': 'promoter',
  'releaseManagement/schedule': 'promoter',
  'salesDetail/index': 'promoter',
  search: 'promoter',
  'enterpriseDetail?id=7505': 'promoter',
  'components/FloatingWindowVideo/FullScreenVideo?shopId=7505': 'promoter',
  'transferOut/index': 'promoter',
  'transferOut/quick': 'promoter',
  'transferOut/record': 'promoter',
  'bindCard/bankcardList': 'promoter',
  account: 'promoter',
  'personalAuthentication/index': 'promoter',
  'password/index': 'newcomer',
  'password/edit': 'promoter',
  'bindCard/bindCard': 'merchant',
  'bindCard/editBankCard': 'promoter',
  'sign/index?shopId=7505': 'shopper',
  'customerService/index': 'promoter',
  'member/index': 'promoter',
  'member/shareFansDetail?userId=882001': 'promoter',
  'reward/index': { as: 'promoter', query: ({ users }) => ({ userId: memberIdOf(users.all[3]!) }) },
  pay: { as: 'shopper', stored: () => ({ kelvoPayUrl: 'https://cashier.example/pay' }) },
})
