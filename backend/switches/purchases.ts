import { stockUp } from '../records/catalogue/storeStock'
import { pay, receive } from '../records/order'
import type { World } from '../records/world'
import { addSwitches } from './page'

/** Actions of a franchise store, for testing its supplier's pages. */

/** Repeats the store's last order and pays for it. */
function buy({ goods, orders, shops }: World, name: string) {
  const last = orders.all.find(({ isPurchase, salesman }) => isPurchase && !salesman)
  const found = goods.supplied(name || '青汁粉')
  const sku = found?.skus.find(({ stopped }) => !stopped)
  if (!last || found?.state !== 'selling' || !sku) return `没有可以进货的“${name}”`
  const store = shops.ofOwner(last.buyer.userId)
  const order = orders.place({
    buyer: last.buyer,
    kind: 2,
    isPurchase: true,
    channel: 2,
    address: last.shops[0]!.address,
    lines: [{ goods: found, sku, count: 10, price: sku.cost, from: sku }],
    stockUp: store && stockUp(goods, store.id),
  })
  if (typeof order === 'string') return order
  pay(order)
  return `${store?.name}进货：${found.name} 10件`
}

addSwitches('进货', [
  { label: '加盟店进货', ask: '商品名称，不填为青汁粉', run: buy },
  {
    label: '加盟店确认收货',
    run({ orders }) {
      const bought = orders.all.filter(({ isPurchase }) => isPurchase).flatMap((order) => order.shops)
      return `加盟店确认收货：${bought.filter((shop) => receive(shop)).length}个订单`
    },
  },
])
