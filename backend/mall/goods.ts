import type { GoodsSorting, RecommendedGoods } from '../../src/common/api/goods'
import { openPaths } from '../../src/common/api/openPaths'
import { id, oneOf, text, unused, whole } from '../accepts'
import { yuan } from '../money'
import { productTypes } from '../records/catalogue/categories'
import { isOnShelf, lowestPrice, soldOf } from '../records/catalogue/goods'
import { form, json, listPage, mall, mall2, ok, refuse, userOf } from '../servers'
import {
  comment,
  flashGoodsRecord,
  findGoods,
  goodsCard,
  goodsRecord,
  goodsStock,
  listed,
  sorted,
  onShelves,
  productDetails,
} from './goodsViews'

/** Goods: their details, their comments, and lists. */

const gone = '商品不存在或已下架'

mall.post('/api/common/product/queryGoodsDetailedTwos', unused({ isSharedGoods: whole }), (c) => {
  const goods = c.var.world.goods.byId(form(c).goods_id)
  return goods ? ok(c, goodsRecord(c.var.world, goods, userOf(c))) : refuse(c, gone)
})

mall.post('/api/common/product/queryGoodsSalesVolumes', unused({ isSharedGoods: whole }), (c) => {
  // Prices depend on the user, so an expired sign-in does not count as a guest.
  if (c.req.header('authorization') && !userOf(c)) return refuse(c, '登录已失效，请重新登录', 1011004)
  const goods = c.var.world.goods.byId(form(c).goods_id)
  return goods ? ok(c, goodsStock(c.var.world, goods, userOf(c))) : refuse(c, gone)
})

mall.post('/api/newProduct/getProductDetails', json, (c) => {
  const goods = c.var.world.goods.byId(form(c).id)
  return goods && isOnShelf(goods) ? ok(c, productDetails(c.var.world, goods)) : refuse(c, gone)
})

mall.post('/api/common/activity/product/getById', json, unused({ isToday: oneOf(0, 1) }), (c) => {
  const item = c.var.world.flashSales.byId(form(c).goodsId)
  return item ? ok(c, flashGoodsRecord(c.var.world, item, userOf(c))) : refuse(c, gone)
})

mall.post('/api/common/product/getById', json, (c) => {
  const goods = c.var.world.goods.byId(form(c).goodsId)
  return goods ? ok(c, { supportPoints: goods.supportsPoints ? 1 : 0 }) : refuse(c, gone)
})

mall2.post('/api/common/product/goods-comments', (c) => {
  const { goodsId, page, size } = form(c)
  const { goods, flashSales, comments } = c.var.world
  // The goods of a flash sale have the id of their entry in it.
  const found = goods.byId(goodsId) ?? flashSales.byId(goodsId)?.goods
  return found ? ok(c, listPage(comments.of(found).map(comment), page, size)) : refuse(c, gone)
})

mall.post(openPaths.goods.countClick, unused({ productId: id }), (c) => ok(c))

mall.post('/api/index/product/queryGoodsName', (c) => {
  const { goodsName, pageNum, pageSize } = form(c)
  return ok(c, listPage(findGoods(listed(c.var.world), goodsName).map(goodsCard), pageNum, pageSize))
})

mall.post(openPaths.goods.addSearchRecord, unused({ field: text, source: oneOf(2, 3), userId: id }), (c) =>
  ok(c),
)

mall.post('/api/common/center/queryShopGoods', (c) => {
  const { id, productName, pageNum, pageSize, ...order } = form<Record<string, string> & GoodsSorting>(c)
  const ofShop = listed(c.var.world).filter(({ shopId }) => shopId === id)
  return ok(c, listPage(sorted(findGoods(ofShop, productName), order).map(goodsCard), pageNum, pageSize))
})

mall2.post('/api/common/productType/queryGoodsType', (c) => {
  const { id, pageNum, pageSize, ...order } = form<Record<string, string> & GoodsSorting>(c)
  const found = onShelves(c.var.world).filter(({ typeId }) => typeId === id)
  return ok(c, listPage(sorted(found, order).map(goodsCard), pageNum, pageSize))
})

mall.post('/api/newProduct/listRecommendProduct', json, (c) => {
  const { productId, pageNo, pageSize } = form(c)
  const { world } = c.var
  const seen = world.goods.byId(productId)
  const found = listed(world)
    .filter(({ typeId, id }) => typeId === seen?.typeId && id !== productId)
    .map((goods): RecommendedGoods => ({
      productId: goods.id,
      image: goods.pictures[0] ?? '',
      typeName: productTypes.find(({ id }) => id === goods.typeId)?.name ?? '',
      productName: goods.name,
      price: yuan(lowestPrice(goods)),
      viewCount: soldOf(goods),
    }))
  return ok(c, listPage(found, pageNo, pageSize).list)
})

mall.post('/api/common/mobile/product/get-share-params', json, (c) => {
  const query = c.var.world.shareKeys.get(form(c).shareIdentity ?? '')
  return query ? ok(c, query) : refuse(c, '分享已失效')
})
