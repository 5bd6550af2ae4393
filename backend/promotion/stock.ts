import type {
  MarketSale,
  NewRelease,
  ReleasableGoods,
  Release,
  StoredGoods,
  StoredGoodsDetail,
} from '../../src/common/api/promotionStock'
import { accepts, count, id, money, oneOf, text, unused } from '../accepts'
import { day, timeText } from '../dates'
import { fenOf, yuan } from '../money'
import { form, listPage, ok, refuse, type Call } from '../servers'
import type { Account } from './accounts'
import { own } from './calls'
import { marketOf } from './marketOf'
import type { Gift, Purchase } from './records'

/** Units that accounts have in the market's store, what they release, and what has been sold. */

/** All lots that an account has received, newest first. */
function lotsOf({ var: { world } }: Call, owner: Account) {
  const { purchases, gifts } = marketOf(world)
  const bought = purchases.filter((each) => each.buyer === owner && each.paidAt && !each.delivery)
  return [...bought, ...gifts.filter((each) => each.owner === owner)].sort((a, b) => b.at - a.at)
}
const isGift = (lot: Purchase | Gift): lot is Gift => 'for' in lot
const idOf = (lot: Purchase | Gift) => (isGift(lot) ? lot.id : lot.number.replace(/\D/g, ''))

own('/api/order/actingStorage', (c, owner) => {
  const { pageNum, pageSize } = form(c)
  const page = listPage(lotsOf(c, owner), pageNum, pageSize)
  const list = page.list.map((lot): StoredGoods => {
    const goods = isGift(lot) ? lot.goods : lot.listing.goods
    return {
      id: idOf(lot),
      types: isGift(lot) ? 5 : 1,
      image_url: goods.of.pictures[0]!,
      product_name: goods.of.name,
      unit_price: yuan(isGift(lot) ? goods.price : lot.listing.price),
      delisting_number: lot.count,
      cycle_config: 7,
      serial_number: isGift(lot) ? undefined : lot.number,
      create_time: timeText(lot.at),
      storageDays: `${Math.floor((Date.now() - lot.at) / day)}天`,
    }
  })
  return ok(c, { ...page, list })
})

own('/api/order/actingStorageDetail', (c, owner) => {
  const lot = lotsOf(c, owner).find((each) => idOf(each) === String(form(c).id))
  if (!lot) return refuse(c, '商品不存在')
  const goods = isGift(lot) ? lot.goods : lot.listing.goods
  return ok(c, {
    detail: {
      types: isGift(lot) ? 5 : 1,
      image_url: goods.of.pictures[0]!,
      name: goods.of.name,
      price: yuan(isGift(lot) ? goods.price : lot.listing.price),
      bs_amount: lot.count,
      c_time: timeText(lot.at),
      serial_number: isGift(lot) ? undefined : lot.number,
    },
    orderList: isGift(lot)
      ? lot.for.map(({ number, count }) => ({ serial_number: number, bs_amount: count }))
      : [],
  } satisfies StoredGoodsDetail)
})

own('/api/order/availableForSale', (c, owner) => {
  const market = marketOf(c.var.world)
  const rows = market.goods.flatMap((goods): ReleasableGoods[] => {
    const { bought, given } = market.stockOf(owner, goods)
    if (!bought && !given) return []
    return [
      {
        product_id: goods.id,
        product_name: goods.of.name,
        image_url: goods.of.pictures[0]!,
        price: yuan(goods.price),
        packing: `${goods.of.skus[0]!.name}/${goods.unit}`,
        place: goods.enterprise.shop.province,
        possess_number: given,
        cansell_number: bought,
      },
    ]
  })
  return ok(c, rows)
})

const releaseFields = accepts<NewRelease & { listingUserId: string }>({
  listingUserId: id,
  productId: id,
  productName: text,
  delistingNumber: count,
  unitPirce: money,
})

own('/api/order/listingSellInto', releaseFields, (c, owner) => {
  const market = marketOf(c.var.world)
  const { productId, delistingNumber, unitPirce } = form<NewRelease>(c)
  const goods = market.goods.find(({ id }) => id === productId)
  const units = Number(delistingNumber)
  if (!goods) return refuse(c, '商品不存在')
  if (!owner.verified) return refuse(c, '请先完成个人认证')
  if (!market.isOpen()) return refuse(c, '系统数据更新中，请稍后购买')
  if (units > market.stockOf(owner, goods).bought) return refuse(c, '可发布数量不足，请刷新后重试')
  if (fenOf(unitPirce) !== goods.price) return refuse(c, '商品价格已变动，请刷新后重试')
  market.offer({ owner, goods, price: goods.price, count: units })
  return ok(c, null, '发布成功')
})

own('/api/trade/selectRevokeTradeDetailLw', unused({ tradeStatus: oneOf(0) }), (c, owner) => {
  const market = marketOf(c.var.world)
  const { pageNum, pageSize } = form(c)
  const open = market.listings.filter((each) => each.owner === owner && market.unsoldOf(each) > 0).reverse()
  const page = listPage(open, pageNum, pageSize)
  const list = page.list.map((listing): Release => ({
    serial_number: listing.number,
    imageUrl: listing.goods.of.pictures[0]!,
    product_name: listing.goods.of.name,
    total_entrust_amount: market.unsoldOf(listing),
  }))
  return ok(c, { ...page, list })
})

const revokeFields = accepts<{ userId: string; tradeStatus: 2; serialNumber: string }>({
  userId: id,
  tradeStatus: oneOf(2),
  serialNumber: id,
})

own('/api/trade/selectOperationTrade', revokeFields, (c, owner) => {
  const market = marketOf(c.var.world)
  const listing = market.listings.find((each) => each.owner === owner && each.number === form(c).serialNumber)
  if (!listing) return refuse(c, '发布记录不存在')
  // Already withdrawn, perhaps by the same tap.
  if (listing.endedAt) return ok(c, null, '撤销成功')
  if (!market.unsoldOf(listing)) return refuse(c, '该商品已全部售出，无法撤销')
  if (!market.leftOf(listing)) return refuse(c, '买家正在付款，暂时无法撤销')
  listing.endedAt = Date.now()
  return ok(c, null, '撤销成功')
})

own('/api/order/selectRecently', unused({ productId: oneOf(''), delistingStatus: oneOf(2) }), (c, owner) => {
  const sold = marketOf(c.var.world)
    .purchases.filter(({ listing, paidAt }) => listing.owner === owner && paidAt)
    .sort((a, b) => b.paidAt! - a.paidAt!)
  const resultList = sold.map(({ paidAt, listing, count }): MarketSale => ({
    createTime: timeText(paidAt),
    imageUrl: listing.goods.of.pictures[0]!,
    productName: listing.goods.of.name,
    delistingNumber: count,
    unitPrice: yuan(listing.price),
    orderId: listing.number,
  }))
  return ok(c, { resultList })
})
