/*
 * Shows owners of a store the goods it has bought and the suppliers they came from, and lets
 * owners put goods on or off the shelf and stop single SKUs. The lists start from bought, then
 * filter, cut out a page and convert its rows. The changes start from ownGoods or ownSku, so an id
 * from another shop is answered like an unknown one.
 */
import type { StoreSupplier, StockGoods } from '../../src/common/api/stockGoods'
import { oneOf, optional, text, unused } from '../accepts'
import { isOnShelf, supplyKind, type Goods } from '../records/catalogue/goods'
import { shopAddress } from '../records/catalogue/shops'
import { stockOfStore } from '../records/catalogue/storeStock'
import { type Call, form, json, listPage, mall, ok, refuse, signedIn } from '../servers'
import { flag, holds } from './goodsViews'
import { stockGoods } from './stockGoodsViews'

/** Goods that the user's franchise store has bought from suppliers. Shoppers see the same records. */

/** Newest first. */
function bought(c: Call) {
  const { goods, shops } = c.var.world
  const store = shops.ofOwner(c.var.user.userId)
  // A user without a store gets an empty list, so both list requests reply with an empty page
  // instead of a refusal.
  return store ? stockOfStore(goods, store.id).sort((a, b) => b.listedAt - a.listedAt) : []
}

function boughtGoods(c: Call, goods: Goods): StockGoods {
  const supplier = c.var.world.shops.byId(goods.suppliedBy?.shopId)
  // The shared view calls this field productType, but this reply needs product_type, so it is
  // taken out and added under the other name.
  const { productType, ...common } = stockGoods(goods)
  return {
    ...common,
    product_type: productType,
    factoryId: supplier?.id,
    factoryName: supplier?.name,
    factoryProvinceName: supplier?.province,
    factoryCityName: supplier?.city,
    factoryAreaName: supplier?.county,
  }
}

mall.post('/api/store/goods/pagePurchaseGoods', json, signedIn, (c) => {
  const sent = form<Record<string, string | number>>(c)
  const { pageNum, pageSize, productType = '', soldOut = '', productName = '', shopId = '' } = sent
  // An empty string switches a filter off. productType is compared strictly with a number, so it
  // has to arrive as a JSON number: '3' would match nothing. Despite its name, soldOut is compared
  // with the flag for being on the shelf.
  const found = bought(c).filter(
    (goods) =>
      (productType === '' || goods.productType === productType) &&
      (soldOut === '' || flag(isOnShelf(goods)) === soldOut) &&
      (shopId === '' || goods.suppliedBy?.shopId === shopId) &&
      holds(goods.name, String(productName)),
  )
  const { list, hasNextPage } = listPage(found, pageNum, pageSize)
  // Converts only the goods on this page, which saves looking up suppliers for the rest.
  return ok(c, { list: list.map((goods) => boughtGoods(c, goods)), isLastPage: !hasNextPage })
})

mall.post('/api/mobile/shop/listStore', json, signedIn, unused({ shopId: text }), (c) => {
  const { pageNo, pageSize, shopName } = form(c)
  // A Set keeps insertion order and bought is sorted, so each supplier appears once, those with
  // the newest goods first.
  const ids = new Set(bought(c).map(({ suppliedBy }) => suppliedBy?.shopId))
  const suppliers = [...ids]
    .flatMap((id) => c.var.world.shops.byId(id) ?? [])
    .filter(({ name }) => holds(name, shopName))
  const { list, hasNextPage } = listPage(suppliers, pageNo, pageSize)
  return ok(c, {
    list: list.map((shop): StoreSupplier => ({
      shopId: shop.id,
      shopName: shop.name,
      shopAddr: shopAddress(shop),
      shopImage: shop.logo,
    })),
    isLastPage: !hasNextPage,
  })
})

/** Requests shared by suppliers and stores. */

export const unknownGoods = '商品不存在'

export const ownGoods = (c: Call) => {
  const shop = c.var.world.shops.ofOwner(c.var.user.userId)
  return c.var.world.goods.all.filter(({ shopId }) => shopId === shop?.id)
}
/**
 * Callers that already hold a list of goods can pass it in; otherwise all SKUs of the user's shop
 * are searched.
 */
export const ownSku = (c: Call, id: string | undefined, goods = ownGoods(c)) =>
  goods.flatMap(({ skus }) => skus).find((sku) => sku.id === id)

/** Goods offered to stores, and goods that a store has bought, need no review by the mall. */
const isTraded = (goods: Goods) => Boolean(goods.suppliedBy ?? supplyKind(goods))

mall.post(
  '/api/goods/goodShelf',
  json,
  signedIn,
  unused({ goodsType: oneOf('supply', 'shared'), productType: optional(oneOf(0, 1, 3)) }),
  (c) => {
    const { productId, soldOut } = form<{ productId: string; soldOut: number }>(c)
    const goods = ownGoods(c).find(({ id }) => id === productId)
    if (!goods || !isTraded(goods)) return refuse(c, unknownGoods)
    // Asking for the state the goods already have is refused. A truthy soldOut means putting them
    // on the shelf.
    if (flag(isOnShelf(goods)) === soldOut) return refuse(c, soldOut ? '商品已上架' : '商品已下架')
    // Only going on the shelf needs a delivery method; goods without one can still be taken off.
    if (soldOut && !goods.delivery) return refuse(c, '请先设置配送方式')
    // Changes to the goods themselves do need a review.
    if (goods.state === 'review' || goods.state === 'refused') return refuse(c, '商品未通过审核，不能上架')
    goods.state = soldOut ? 'selling' : 'off'
    return ok(c, null, soldOut ? '上架成功' : '下架成功')
  },
)

mall.post('/api/goods/salesSetup', json, signedIn, (c) => {
  const { repositoryId, canBuy } = form<{ repositoryId: string; canBuy: number }>(c)
  const sku = ownSku(c, repositoryId)
  if (!sku) return refuse(c, unknownGoods)
  // Stops or resumes this SKU alone; the other SKUs of the goods and their shelf state stay as
  // they are.
  sku.stopped = !canBuy
  return ok(c, null, canBuy ? '已开启销售' : '已停止销售')
})
