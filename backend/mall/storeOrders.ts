/*
 * Lists the paid sales of the kinds serviceCentre and greenSale for a store. soldBy supplies pairs
 * of an order and one shop's part of it, the request's filters narrow them, and entry turns the
 * pairs on the requested page into rows.
 */
import type { StoreOrderEntry } from '../../src/common/api/storeOrders'
import { orderKinds } from '../../src/common/orders/order'
import { orderStates } from '../../src/common/orders/states'
import { timeText } from '../dates'
import { yuan } from '../money'
import { keptLines, paidFor, type Order, type ShopOrder } from '../records/order'
import { numbersOf } from '../records/parcels'
import { form, json, listPage, mall, ok, signedIn } from '../servers'
import { holds } from './goodsViews'
import { soldBy } from './shopOrders'

/** A franchise store's sales for pick-up vouchers and in green sales. */

const entry = ({ order, shop }: { order: Order; shop: ShopOrder }): StoreOrderEntry => {
  const kept = keptLines(shop)
  // The row shows only the first kept line as its product, while the totals come from all kept
  // lines. If none is kept, the texts become '' and the price and quantity start from 0.
  const [line] = kept
  const { cash, lunvar, promotion } = paidFor(kept)
  return {
    id: shop.id,
    serialNumber: shop.serialNumber,
    shippingState: shop.state,
    wlStatus: order.pickUp ? 1 : 0,
    isPubGoods: shop.kind,
    isSharedGoods: 0,
    productImageUrl: line?.sku.picture ?? '',
    productName: line?.goods.name ?? '',
    productDetailGroupName: line?.sku.name ?? '',
    price: yuan(line?.price ?? 0),
    quantity: line?.count ?? 0,
    payTime: timeText(order.paidAt),
    consigneeName: shop.address.consigneeName,
    consigneePhone: shop.address.consigneePhone,
    totalAmount: yuan(cash),
    totalVor: yuan(lunvar + promotion),
    shipNumber: numbersOf(shop.parcels),
  }
}

/** Reviewed orders are still listed as received. */
const statesOf = (status: string): number[] =>
  status === '5' ? [orderStates.received, orderStates.evaluated] : [Number(status)]

mall.post('/api/store/order/pageStoreIntegralOrder', json, signedIn, (c) => {
  const { pageNum, pageSize, status = '', wlStatus = '', productName = '', serialNumber = '' } = form(c)
  // Filters left at '' let everything pass. Status '5' matches received and evaluated orders, any
  // other status just its own number. wlStatus '1' keeps pick-ups, other values the rest. The
  // product name may match any line, so a row can show a different product from the one searched
  // for.
  const found = soldBy(c).filter(
    ({ order, shop }) =>
      (shop.kind === orderKinds.serviceCentre || shop.kind === orderKinds.greenSale) &&
      order.paidAt &&
      shop.serialNumber.includes(serialNumber.trim()) &&
      (status === '' || statesOf(String(status)).includes(shop.state)) &&
      (wlStatus === '' || order.pickUp === (wlStatus === '1')) &&
      shop.lines.some(({ goods }) => holds(goods.name, productName)),
  )
  const { list, hasNextPage } = listPage(found, pageNum, pageSize)
  return ok(c, { list: list.map(entry), isLastPage: !hasNextPage })
})
