import type { Evaluation, OrderRecord } from '../../src/common/api/orderRecords'
import type { MemberOrder } from '../../src/common/api/orders'
import { orderKinds } from '../../src/common/orders/order'
import { openPaths } from '../../src/common/api/openPaths'
import { count, id, optional, text, unused, whole, wrongField } from '../accepts'
import { judge } from '../records/evaluations'
import {
  askRefund,
  cancel,
  isInRefund,
  isMemberOrder,
  receive,
  type Order,
  type ShopOrder,
} from '../records/order'
import { type Call, form, json, mall, mall2, ok, once, refuse, signedIn } from '../servers'
import { fetchedAtStore } from './quickMarket'
import { memberOrderDetail, memberOrders, orderRecord, storeOrderRecord, trace } from './orderViews'

/** Orders from the buyer's side. The shop sees the same records. */

const unknown = '订单不存在'

/** "[701,702]" lists ids of shop orders, or contains an order number. */
const namedIn = (text = '') => text.replace(/[[\]"]/g, '').split(',')

/** The user's own shop orders, by id or by order number. */
function ownShops(c: Call, text: string | undefined) {
  const { orders } = c.var.world
  return namedIn(text).flatMap((name): { order: Order; shop: ShopOrder }[] => {
    const order = orders.byNumber(name)
    const found = order ? order.shops.map((shop) => ({ order, shop })) : [orders.ofShop(name) ?? []].flat()
    return found.filter((each) => each.order.buyer === c.var.user)
  })
}

interface Wanted {
  pageSize: number
  status: string | number | null
  refund: 0 | 1
  isPubGoods: number | string
  goodsName: string
  lastOrderId: string
  comparator: string
  /** Set by a store to list the quick sales that buyers collect there. */
  shopId: string
}

const holds = ({ ymOrderShopLists }: MemberOrder, text: string) =>
  ymOrderShopLists.some(({ ymOrderDetailList }) =>
    ymOrderDetailList.some(({ productName }) => productName.includes(text)),
  )

/** An order in the list of the store that hands it over, where states are texts and lines repeat some fields. */
const atStore = ({ ymOrderShopLists, ...order }: MemberOrder) => ({
  ...order,
  orderStatus: String(order.orderStatus),
  ymOrderShopLists: ymOrderShopLists.map(({ ymOrderDetailList, ...shop }) => {
    const { serialNumber, orderStatus } = shop
    return {
      ...shop,
      ymOrderDetailList: ymOrderDetailList.map((line) => ({ ...line, serialNumber, orderStatus })),
    }
  }),
})

mall.post('/api/NewVrelOrder/listYmOrderNew', json, signedIn, unused({ pageNo: count }), (c) => {
  const { world, user } = c.var
  const { pageSize = 10, refund, isPubGoods = '', goodsName = '', lastOrderId, shopId } = form<Wanted>(c)
  const { comparator } = form<Wanted>(c)
  // The store's list is requested without it.
  const expected = shopId ? undefined : `id:${lastOrderId}`
  const wrong = wrongField({ comparator: !lastOrderId || comparator === expected })
  if (wrong) return refuse(c, wrong)
  const status = form<Wanted>(c).status ?? ''
  if (shopId && shopId !== world.shops.ofOwner(user.userId)?.id) return refuse(c, '店铺不存在')
  const orders = shopId
    ? fetchedAtStore(c).map(({ order }) => order)
    : world.orders.of(user).filter(isMemberOrder)
  const all = orders.flatMap((order) => memberOrders(world, order))
  // The cursor stays valid when its order has left the list.
  const rest = all
    .slice(lastOrderId ? all.findIndex(({ orderId }) => orderId === lastOrderId) + 1 : 0)
    .filter(
      (order) =>
        (status === '' || order.orderStatus === Number(status)) &&
        (refund !== 1 || isInRefund(world.orders.ofShop(order.orderId)!.shop)) &&
        (isPubGoods === '' || shopId || order.isPubGoods === Number(isPubGoods)) &&
        holds(order, goodsName.trim()),
    )
  const list = rest.slice(0, pageSize).map((order) => (shopId ? atStore(order) : order))
  const last = list.at(-1)?.orderId ?? ''
  return ok(c, { list, hasNextPage: rest.length > list.length, lastOrderId: last, comparator: `id:${last}` })
})

mall.post('/api/vrelorder/orderUserDetails', signedIn, (c) => {
  const { orderId, isSharedGoods } = form(c)
  // Purchases and quick sales have requests of their own.
  const own = ownShops(c, orderId).filter(({ order }) => isMemberOrder(order))
  const atStore = fetchedAtStore(c).filter(({ shop }) => namedIn(orderId).includes(shop.id))
  const [first, ...others] = own.length ? own : atStore
  if (!first) return refuse(c, unknown)
  const { order, shop } = first
  if (order.cancelled || (own.length && Number(isSharedGoods) !== shop.kind)) return ok(c, null)
  const shops = others.filter((each) => each.order === order).map((each) => each.shop)
  const detail = memberOrderDetail(c.var.world, order, [shop, ...shops])
  // At the counter, a quick sale is identified by the number that its buyer sees.
  return ok(c, own.length ? detail : { ...detail, orderNumber: shop.serialNumber })
})

mall.post(openPaths.orders.cancelMemberOrders, signedIn, (c) => {
  const [own] = ownShops(c, form(c).orderId)
  if (!own) return refuse(c, unknown)
  return cancel(own.order) ? ok(c, null, '取消成功') : refuse(c, '订单已支付或已取消')
})

mall.post('/api/vrelorder/confirmGetProduct', signedIn, (c) => {
  const [own] = ownShops(c, form(c).orderId)
  if (!own) return refuse(c, unknown)
  return receive(own.shop) ? ok(c, null, '确认收货成功') : refuse(c, '该订单不能确认收货')
})

// A list sends only the order's id.
const receivedFields = unused({
  shopId: optional(id),
  productId: optional(id),
  repositoryId: optional(id),
  productDetailGroupName: optional(text),
  count: optional(count),
})
mall.post('/api/common/Center/confirmInHold', signedIn, receivedFields, (c) => {
  const [own] = ownShops(c, form(c).orderId)
  if (!own?.order.isPurchase) return refuse(c, unknown)
  return receive(own.shop) ? ok(c, null, '入仓成功') : refuse(c, '该订单不能确认收货')
})

/** Visible to the buyer and the shop's owner. */
mall2.post(openPaths.orders.queryOrderDetail, signedIn, (c) => {
  const { world, user } = c.var
  const { id, isSharedGoods } = form(c)
  const found = world.orders.ofShop(id)
  const isTheirs =
    found &&
    (found.order.buyer === user ||
      world.shops.byId(found.shop.shopId)?.ownerId === user.userId ||
      fetchedAtStore(c).some(({ shop }) => shop === found.shop))
  if (!isTheirs) return refuse(c, unknown)
  if (found.order.cancelled) return ok<OrderRecord | null>(c, null)
  const { order, shop } = found
  const isOfStore = shop.kind === orderKinds.serviceCentre || shop.kind === orderKinds.greenSale
  // The request states the kind of sale.
  const view = isOfStore && isSharedGoods ? storeOrderRecord : orderRecord
  return ok<OrderRecord>(c, view(world, order, shop))
})

mall.post('/api/vrelorder/insertOrderRefound', signedIn, once, (c) => {
  const {
    orderId,
    agreementRefund,
    phone = '',
    reason = '',
    reasonDetail = '',
    refundImageUrl = '',
  } = form(c)
  const [own] = ownShops(c, orderId)
  if (!own) return refuse(c, unknown)
  const { totalAmount } = orderRecord(c.var.world, own.order, own.shop)
  const wrong = wrongField({ agreementRefund: Number(agreementRefund) === Number(totalAmount) })
  if (wrong) return refuse(c, wrong)
  if (!own.shop.older) return refuse(c, '请通过申请售后办理退款')
  if (!askRefund(own.shop)) return refuse(c, '该订单不能申请退款')
  own.shop.refundWish = { phone, reason, details: reasonDetail, pictures: refundImageUrl, at: Date.now() }
  return ok(c, null, '退款申请已提交')
})

mall.post('/api/vrelorder/add', signedIn, unused({ isSharedGoods: whole }), once, (c) => {
  const { orderId, status, content = '', images = '' } = form(c)
  const [own] = ownShops(c, orderId)
  if (!own) return refuse(c, unknown)
  const comment = { stars: Number(status), text: content, pictures: images.split(',').filter(Boolean) }
  return judge(c.var.world, own.order, own.shop, comment)
    ? ok(c, null, '评价成功')
    : refuse(c, '该订单不能评价')
})

mall.post('/api/vrelorder/queryCommentForProduct', signedIn, (c) => {
  const { productId, orderId } = form(c)
  const { goods, comments } = c.var.world
  const judged = goods.byId(productId)
  const comment = judged && comments.of(judged).find((each) => each.orderId === orderId)
  if (!comment) return refuse(c, '暂无评价信息')
  const { stars, text, pictures } = comment
  return ok<Evaluation>(c, { status: stars, content: text, image_url: pictures.join(',') })
})

mall.post('/api/logistics/getLogisticsByShipNumber', json, signedIn, (c) => {
  // Several tracking numbers are joined by "#", followed by a colon and the last digits of the phone number.
  const [numbers = ''] = (form(c).shipNumber ?? '').split(':')
  const [parcel] = numbers.split('#').flatMap((number) => trace(c.var.world, number.trim()) ?? [])
  return ok(c, parcel, parcel ? undefined : '暂无物流信息')
})
