import type { World } from '../backend/records/world'
import type { OrderSkuData } from '@/common/orders/skuData'
import { orderDataOf } from './orderDataOf'
import { openApp } from './openApp'

export const orderPage = '/pages_user/order/determineOrder'

/** Opens the order page as the shopper. `placed` returns the orders placed since then. */
export async function openOrderPage(
  skuData: OrderSkuData,
  query = '',
  options: Parameters<typeof openApp>[1] = {},
) {
  const app = await openApp(orderPage + query, { as: 'shopper', stored: { skuData }, ...options })
  const world = app.backend
  const before = new Set(world.orders.all)
  await app.see(/云栖路88号|林小满/)
  return {
    ...app,
    world,
    buyer: world.users.byId('1001')!,
    placed: () => world.orders.all.filter((order) => !before.has(order)),
    stockOf: (name: string) => world.goods.named(name)!.skus[0]!.stock,
    /** Returns the app's requests to this path. */
    requestsTo: (path: string) => app.requests.filter((request) => request.path.endsWith(path)),
    /** Opens the payment sheet and selects a payment method. */
    async choose(channel: string, button = '立即购买') {
      await app.tap(button)
      await app.tap(channel)
    },
  }
}

/** Places orders at the server's own prices, like a server that does not know the amount shown to the buyer. */
export function ignoreShownAmount({ orders }: World) {
  const { place } = orders
  orders.place = (order) => place({ ...order, atMost: undefined })
}

/** Submits the bank's payment page, which the app shows in a frame. */
export async function atCashier(ending: 'success' | 'later' | 'cancel', address: string) {
  const body = new FormData()
  body.append('ending', ending)
  await fetch(address, { method: 'POST', body })
}

export const strawberries = () => orderDataOf({ 红颜草莓: 2 })
