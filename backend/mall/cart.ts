import type { CanBuy, CartLine, CartRemoval, CartShop } from '../../src/common/api/cart'
import { openPaths } from '../../src/common/api/openPaths'
import { count, oneOf, unused } from '../accepts'
import { yuan } from '../money'
import type { Goods, Sku } from '../records/catalogue/goods'
import { form, mall, mall2, ok, ownUser, once, refuse, signedIn } from '../servers'

/** The signed-in user's cart. */

const unavailable: Record<Exclude<Goods['state'], 'selling'>, CanBuy> = {
  coming: 0,
  expired: 2,
  off: 3,
  review: 3,
  refused: 3,
  stopped: 4,
}

function canBuy(goods: Goods, sku: Sku): CanBuy {
  if (goods.state !== 'selling') return unavailable[goods.state]
  return sku.stock > 0 ? 1 : 5
}

const maxLines = 120

mall2.post(
  '/api/shopcart/getCartGoods',
  signedIn,
  ownUser('userId'),
  unused({ selectedGids: oneOf('') }),
  (c) => {
    const { world, user } = c.var
    const shops = new Map<string, CartShop>()
    for (const { skuId, count } of world.carts.of(user.userId)) {
      const found = world.goods.bySku(skuId)
      if (!found) continue
      const { goods, sku } = found
      const shop = shops.get(goods.shopId) ?? {
        shop_id: goods.shopId,
        name: world.shops.byId(goods.shopId)?.name ?? '',
        products: [],
      }
      shops.set(goods.shopId, shop)
      shop.products.push({
        id: sku.id,
        product_id: goods.id,
        image_url: sku.picture,
        product_name: goods.name,
        product_detail_group_name: sku.name,
        price: yuan(sku.price),
        count,
        kcount: sku.stock,
        canBuy: canBuy(goods, sku),
        is_one: 2,
      } satisfies CartLine)
    }
    return ok(c, [...shops.values()])
  },
)

mall.post(openPaths.cart.getCartCount, signedIn, ownUser('userId'), (c) =>
  ok(c, c.var.world.carts.of(c.var.user.userId).length),
)

mall.post(openPaths.cart.addCartGoods, signedIn, ownUser('userId'), once, (c) => {
  const { repositoryId, count: added } = form(c)
  const { world, user } = c.var
  const found = world.goods.bySku(repositoryId)
  const count = Number(added)
  if (!found) return refuse(c, '商品不存在或已下架')
  if (!Number.isInteger(count) || count < 1) return refuse(c, '请选择购买数量')
  const { goods, sku } = found
  if (goods.state !== 'selling') return refuse(c, '该商品暂不能购买')
  if (goods.productType !== 0 || goods.salesModeId || !goods.delivery.includes('2'))
    return refuse(c, '该商品不支持加入购物车')

  const lines = world.carts.of(user.userId)
  const line = lines.find(({ skuId }) => skuId === sku.id)
  if (count + (line?.count ?? 0) > sku.stock) return refuse(c, '库存不足')
  if (!line && lines.length >= maxLines) return refuse(c, '购物车已满，请先清理')
  if (line) line.count += count
  else lines.unshift({ skuId: sku.id, count })
  return ok(c, null, '加入购物车成功')
})

mall.post(
  '/api/shopcart/modifyCartGoodsCount',
  signedIn,
  ownUser('userId'),
  unused({ beforeCount: count }),
  (c) => {
    const { repositoryId, afterCount } = form(c)
    const line = c.var.world.carts.of(c.var.user.userId).find(({ skuId }) => skuId === repositoryId)
    const sku = c.var.world.goods.bySku(repositoryId)?.sku
    const count = Number(afterCount)
    if (!line || !sku) return refuse(c, '购物车中没有该商品')
    if (!Number.isInteger(count) || count < 1) return refuse(c, '商品数量不能小于1')
    if (count > sku.stock) return refuse(c, '库存不足')
    line.count = count
    return ok(c)
  },
)

mall.post(openPaths.cart.removeCartGoods, signedIn, ownUser('userId'), (c) => {
  const removed = JSON.parse(form(c).repositoryInfo ?? '[]') as CartRemoval
  c.var.world.carts.remove(
    c.var.user.userId,
    removed.map(({ repositoryId }) => repositoryId),
  )
  return ok(c, null, '删除成功')
})
