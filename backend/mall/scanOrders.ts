import type { ScannedGoods, ScanOrderRequest } from '../../src/common/api/scanOrders'
import { accepts, count, money, nested, oneOf, optional, text, wrongField } from '../accepts'
import { fenOf, yuanNumber } from '../money'
import { isOpen } from '../records/catalogue/shops'
import { type Call, form, json, mall, scanSignedIn } from '../servers'

/** Orders from a shop's QR code. This server sends the reason of a refusal in `msg`. */

const give = (c: Call, data: unknown) => c.json({ code: 200, data, msg: '成功' })
const decline = (c: Call, msg: string) => c.json({ code: 500, data: null, msg })

/** A specification that can be ordered. */
function onSale({ var: { world } }: Call, id: unknown) {
  const found = world.goods.bySku(String(id))
  const shop = found && world.shops.byId(found.goods.shopId)
  const { state, forStores, productType } = found?.goods ?? {}
  if (!found || !shop || !isOpen(shop)) return undefined
  return state === 'selling' && !forStores && productType !== 1 && !found.sku.stopped ? found : undefined
}

mall.post('/aishop/api/query/product-info', json, scanSignedIn, (c) => {
  const { shopId, repositoryIds = [] } = form<{ shopId: unknown; repositoryIds: unknown[] }>(c)
  const shop = c.var.world.shops.byId(String(shopId))
  if (!shop || !isOpen(shop)) return decline(c, '店铺不存在或已停止营业')
  const found = [...new Set(repositoryIds.map(String))].map((id) => onSale(c, id))
  if (!found.length || found.some((each) => each?.goods.shopId !== shop.id))
    return decline(c, '商品不存在或已下架')
  return give(c, {
    shopId: shop.id,
    shopName: shop.name,
    productInfos: found.flatMap((each): ScannedGoods[] =>
      each
        ? [
            {
              repositoryId: each.sku.id,
              productImage: each.sku.picture,
              productName: each.goods.name,
              productDetailGroupName: each.sku.name,
              price: yuanNumber(each.sku.price),
            },
          ]
        : [],
    ),
  })
})

const orderFields = accepts<ScanOrderRequest>(
  {
    addressId: text,
    selfPickup: oneOf(0, 1),
    paymentChannel: count,
    orderItems: nested,
    shownAmount: optional(money),
  },
  decline,
)

mall.post('/aishop/api/scan-order/create', json, scanSignedIn, orderFields, (c) => {
  const { world, user } = c.var
  const key = c.req.header('idempotency-key')
  const placed = key ? world.orders.byKey(user, key) : undefined
  if (placed)
    return placed.cancelled ? decline(c, '订单已取消，请重新下单') : give(c, { orderNumber: placed.number })

  const { addressId, selfPickup, paymentChannel, orderItems = [], shownAmount } = form<ScanOrderRequest>(c)
  const lines = orderItems.flatMap(({ repositoryId, quantity: count }) => {
    const found = onSale(c, repositoryId)
    return found && Number.isInteger(count) && count > 0
      ? [{ ...found, count, price: found.sku.price, from: found.sku }]
      : []
  })
  if (!lines.length || lines.length < orderItems.length) return decline(c, '商品不存在或已下架')
  const isPickUp = Number(selfPickup) === 1
  const wrong = wrongField({ addressId: !isPickUp || !addressId })
  if (wrong) return decline(c, wrong)
  const home = isPickUp ? undefined : world.addresses.find(user.userId, String(addressId))
  if (!isPickUp && !home) return decline(c, '请选择收货地址')
  const order = world.orders.place({
    buyer: user,
    kind: 0,
    channel: Number(paymentChannel),
    lines,
    pickUp: isPickUp,
    address: {
      consigneeName: home?.name ?? user.nickname,
      consigneePhone: home?.phone ?? user.phone,
      province: home?.province ?? '',
      city: home?.city ?? '',
      county: home?.county ?? '',
      detailed: home?.detailed ?? '',
    },
    key,
    atMost: shownAmount === undefined ? undefined : fenOf(shownAmount),
  })
  return typeof order === 'string' ? decline(c, order) : give(c, { orderNumber: order.number })
})
