import type { PurchaseOrder } from '../../src/common/api/purchaseOrders'
import type { StockGoods } from '../../src/common/api/stockGoods'
import { isOnShelf, supplyKind, type Goods } from '../records/catalogue/goods'
import { type Call, form, json, listPage, mall, ok, refuse, signedIn } from '../servers'
import { flag, holds } from './goodsViews'
import { isInTab } from './purchaseOrders'
import { purchaseEntry, purchaseRecord } from './purchaseViews'
import { soldBy } from './shopOrders'
import { ownGoods, ownSku, unknownGoods } from './stockGoods'
import { stockGoods } from './stockGoodsViews'

/** Goods that a supplier offers to franchise stores, and the stores' orders. */

const suppliedGoods = (c: Call, goods: Goods): StockGoods => {
  const { province, city, county } = c.var.world.shops.byId(goods.shopId) ?? {}
  return {
    ...stockGoods(goods),
    product_province_name: province,
    product_city_name: city,
    product_area_name: county,
  }
}

mall.post('/api/supplier/goods/pageSupplierGoods', json, signedIn, (c) => {
  const { pageNum, pageSize, productName, productType, soldOut } = form<Record<string, string | number>>(c)
  const found = ownGoods(c).filter(
    (goods) =>
      supplyKind(goods) &&
      holds(goods.name, String(productName ?? '')) &&
      (productType === undefined || goods.productType === productType) &&
      (soldOut === undefined || flag(isOnShelf(goods)) === soldOut),
  )
  const { list, hasNextPage } = listPage(found, pageNum, pageSize)
  return ok(c, { list: list.map((goods) => suppliedGoods(c, goods)), isLastPage: !hasNextPage })
})

const maxPieces = 100_000

mall.post('/api/goods/repositorySetUp', json, signedIn, (c) => {
  const changes = Object.values(form(c) as object) as { repositoryId: string; count: number }[]
  // The stock of resold goods can only change through purchases.
  const made = ownGoods(c).filter(({ suppliedBy }) => !suppliedBy)
  const skus = changes.map(({ repositoryId }) => ownSku(c, repositoryId, made))
  if (!changes.length || skus.includes(undefined)) return refuse(c, unknownGoods)
  if (!changes.every(({ count }) => Number.isInteger(count) && count >= 0 && count <= maxPieces))
    return refuse(c, '库存不正确')
  changes.forEach(({ count }, index) => (skus[index]!.stock = count))
  return ok(c, null, '库存设置成功')
})

const sold = (c: Call) => soldBy(c).filter(({ order }) => order.isPurchase)
const storeOf = (c: Call, userId: string) => c.var.world.shops.ofOwner(userId)?.name

mall.post('/api/supplier/order/pageSupplierOrder', json, signedIn, (c) => {
  const { pageNum, pageSize, productName = '', shippingState = '' } = form(c)
  const found = sold(c).filter(
    ({ shop }) =>
      isInTab(shop, shippingState) && shop.lines.some(({ goods }) => holds(goods.name, productName)),
  )
  const { list, total } = listPage(found, pageNum, pageSize)
  return ok(c, {
    list: list.map(({ order, shop }) => purchaseEntry(order, shop, storeOf(c, order.buyer.userId))),
    total,
  })
})

mall.post('/api/supplier/order/queryOrderDetail', signedIn, (c) => {
  const found = sold(c).find(({ shop }) => shop.serialNumber === form(c).serialNumber)
  if (!found) return refuse(c, '订单不存在')
  const { order, shop } = found
  const record = purchaseRecord(order, shop, storeOf(c, order.buyer.userId))
  // In these responses, the order has the fields that its lines have elsewhere.
  const [first] = record.orderDetailList ?? []
  const orderDetailList = record.orderDetailList?.map((line) => ({ ...line, productType: undefined })) ?? []
  return ok<PurchaseOrder>(c, { ...record, productType: first?.productType, orderDetailList })
})
