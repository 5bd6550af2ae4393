import type { Order } from '../../../../backend/records/order'
import type { Journey } from '../../../../tools/journeys/journey'

/** A merchant hands over goods that were paid in the app. */
export default {
  as: 'merchant',
  start: '/pages_shop/myShop/utilities/userOrder/all',
  steps: [
    { fill: '二维码内容', with: ({ orders }) => codeOf(orders.all) },
    { tap: /^确定$/ },
    { tap: '出货', risky: true },
    { tap: '核销' },
  ],
  made: ({ orders }) =>
    orders.all.flatMap(({ shops }) => shops.filter(({ state }) => state === 5).map(({ id }) => id)),
} satisfies Journey

/** The pick-up code of a waiting order, as the shopper shows it. */
function codeOf(orders: Order[]) {
  const waiting = orders.flatMap(({ pickUp, shops }) => (pickUp ? shops : []))
  const found = waiting.find(({ shopId, state }) => shopId === '501' && state === 4)
  return found && JSON.stringify({ orderId: found.id })
}
