/*
 * Lets owners of franchise stores browse what suppliers offer and keep a purchase cart. `toStores`
 * restricts the endpoints to such owners, and `offered` decides which goods can be browsed, before
 * one of two functions formats them. The cart holds sku ids and counts, so names, prices and stock
 * are read from the catalogue whenever it is listed. `faultOf` checks a quantity when it is added
 * or changed, and `statusOf` judges each line anew on listing, because goods may have sold out or
 * been withdrawn in between.
 */
import type {
  EnterpriseProfile,
  PurchaseCartChange,
  PurchaseCartLine,
  PurchaseCartShop,
  PurchaseGoods,
  PurchaseSkuRecord,
  Supplier,
} from '../../src/common/api/purchasing'
import { kindNumbered, type GoodsKind } from '../../src/common/goods/goodsKinds'
import { accepts, count, id, nested, oneOf, unused } from '../accepts'
import { yuan } from '../money'
import { isOnShelf, supplyKind, type Goods, type Sku } from '../records/catalogue/goods'
import { hasOpened, isOpen, shopAddress } from '../records/catalogue/shops'
import { enterprises } from '../records/enterprises'
import type { World } from '../records/world'
import { type Call, form, json, listPage, mall, ok, ownUser, once, refuse, signedIn } from '../servers'
import { holds } from './goodsViews'

/** Goods that suppliers offer to franchise stores, and the stores' purchase carts. */

/** Only owners of franchise stores get a response. */
const toStores = (answer: (c: Call) => Response) => (c: Call) => {
  // The check runs inside the final handler, after the field checks registered before it. A user
  // without a shop is refused just like the owner of another type of shop.
  const shop = c.var.world.shops.ofOwner(c.var.user.userId)
  return shop?.storeType === 2 ? answer(c) : refuse(c, '只有加盟店可以进货')
}

function offered({ goods, shops }: World, kind?: GoodsKind) {
  // Collected once per call, so that each of the goods needs just a set lookup instead of a search
  // through the shops.
  const open = new Set(shops.all.filter(isOpen).map(({ id }) => id))
  return goods.all.filter((each) => {
    const own = supplyKind(each)
    // Goods without a supply kind are not for stores and drop out first. If `kind` is undefined,
    // goods of every supply kind pass.
    return own && (!kind || own === kind) && isOnShelf(each) && open.has(each.shopId)
  })
}

/**
 * Stock plays no part here: a sold-out sku still gives 1, and `faultOf` and `statusOf` check the
 * stock separately.
 */
const canBuy = (goods: Goods, sku: Sku) => (goods.state === 'selling' && !sku.stopped ? 1 : 0)

/** 0 means that there is no minimum. */
const minimumOf = ({ minimum }: Goods) => (minimum > 1 ? minimum : 0)

/**
 * The fields that both formats share. Sku fields are written out in each of them, so a new one has
 * to be added twice.
 */
function described({ shops }: World, goods: Goods) {
  const { id, name, productType, delivery: deliveryType, shopId } = goods
  return { id, name, productType, deliveryType, shopId, shopName: shops.byId(shopId)?.name ?? '' }
}

/** Two services return the same goods in different formats. */
const goodsOffer = (world: World, goods: Goods): PurchaseGoods => ({
  ...described(world, goods),
  imageUrl: goods.pictures[0],
  productRepositories: goods.skus.map((sku): PurchaseSkuRecord => ({
    id: sku.id,
    productDetailGroupName: sku.name,
    costPrice: yuan(sku.cost),
    price: yuan(sku.price),
    personalPrice: yuan(sku.marketPrice),
    count: sku.stock,
    canBuy: canBuy(goods, sku),
    buyMinQuantity: minimumOf(goods),
  })),
})
/**
 * The values are those of `goodsOffer` under partly different names: `personalPrice`, `count` and
 * `buyMinQuantity` are spelled the same in both formats.
 */
const factoryOffer = (world: World, goods: Goods): PurchaseGoods => ({
  ...described(world, goods),
  image_url: goods.pictures[0],
  repository: goods.skus.map((sku): PurchaseSkuRecord => ({
    id: sku.id,
    product_detail_group_name: sku.name,
    cost_price: yuan(sku.cost),
    price: yuan(sku.price),
    personalPrice: yuan(sku.marketPrice),
    count: sku.stock,
    can_buy: canBuy(goods, sku),
    buyMinQuantity: minimumOf(goods),
  })),
})

mall.post(
  '/api/Center/selectFactoryList',
  signedIn,
  toStores((c) => {
    const { world } = c.var
    const { pageNum, pageSize, shopName } = form(c)
    // Quick-sale goods are not listed by supplier.
    const listed = offered(world).filter((goods) => supplyKind(goods) !== 'quick')
    // Suppliers are derived from their goods, so a shop with nothing on offer is not listed. The
    // set keeps a shop with many goods from counting more than once.
    const suppliers = new Set(listed.map(({ shopId }) => shopId))
    const found = world.shops.all
      .filter(({ id, name }) => suppliers.has(id) && holds(name, shopName))
      .map((shop): Supplier => ({
        id: shop.id,
        name: shop.name,
        address: shopAddress(shop),
        logoUrl: shop.logo,
      }))
    return ok(c, listPage(found, pageNum, pageSize))
  }),
)

/** A page of one kind of goods, from all suppliers or one. */
const goodsPage = (
  kindOf: (c: Call) => string | undefined,
  offer: (world: World, goods: Goods) => PurchaseGoods,
) =>
  toStores((c) => {
    const { world } = c.var
    const { id, productName, pageNum, pageSize } = form(c)
    // The two services name the field for the kind differently, hence `kindOf`. Without an `id`,
    // goods of all suppliers match.
    const found = offered(world, kindNumbered('offered', kindOf(c))).filter(
      ({ shopId, name }) => (!id || shopId === id) && holds(name, productName),
    )
    // Paging comes before formatting, so only the goods of the requested page are converted.
    const page = listPage(found, pageNum, pageSize)
    return ok(c, { ...page, list: page.list.map((goods) => offer(world, goods)) })
  })

mall.post(
  '/api/store/goods/pageStoreGoods',
  json,
  signedIn,
  goodsPage((c) => form(c).type, goodsOffer),
)
mall.post(
  '/api/common/Center/selectFactoryGoodsList',
  signedIn,
  goodsPage((c) => form(c).productType, factoryOffer),
)

mall.post(
  '/api/mobile/vor-product/detailByVorProductId',
  json,
  signedIn,
  unused({ productType: oneOf(0) }),
  toStores((c) => {
    const { world } = c.var
    // Searches the offered goods rather than the whole catalogue. Goods off the shelf or from a
    // closed shop are therefore refused here, although they can still appear in a cart.
    const goods = offered(world).find(({ id }) => id === form(c).id)
    return goods
      ? ok(c, { ...goodsOffer(world, goods), detail: goods.detail })
      : refuse(c, '商品不存在或已下架')
  }),
)

mall.post(
  '/api/mobile/business-application/detailByShopId',
  json,
  signedIn,
  toStores((c) => {
    const shop = c.var.world.shops.byId(form(c).id)
    if (!shop || !hasOpened(shop)) return refuse(c, '企业不存在')
    // Not every shop needs an entry in `enterprises`; without one, the description and the list of
    // honors are empty.
    const { description = '', honors = [] } = enterprises[shop.id] ?? {}
    const { documents } = shop
    return ok<EnterpriseProfile>(c, {
      shopId: shop.id,
      shopName: shop.name,
      shopUserName: shop.realName,
      shopPhone: shop.phone,
      shopAddr: shopAddress(shop),
      description,
      honor: honors.join(','),
      foodBusinessLicenseUrl: documents.foodBusinessLicenseUrl ?? '',
      foodProductionLicenseUrl: documents.foodProductionLicenseUrl ?? '',
      productReportUrl: documents.productReportUrl ?? '',
      liquorLicenseUrl: '',
      businessImageUrl: documents.businessImageUrl ?? '',
      otherQualification: documents.otherQualification ?? '',
    })
  }),
)

/**
 * Codes for goods that are not selling. `statusOf` deals with `selling` before it reads this
 * table, which has no such key.
 */
const unavailable = { expired: 2, off: 3, review: 3, refused: 3, coming: 3, stopped: 4 } as const

/**
 * The order of the tests sets which problem is reported. With a stock of 0 and a count of 5 the
 * result is 5, not 6; a stock of 3 gives 6 for a count of 5 and 1 for a count of 3.
 */
function statusOf(goods: Goods, sku: Sku, count: number): PurchaseCartLine['status'] {
  if (goods.state !== 'selling') return unavailable[goods.state]
  if (sku.stopped) return 4
  if (!sku.stock) return 5
  return count > sku.stock ? 6 : 1
}

/** Cart lines of one kind with their goods. */
function linesOf(c: Call) {
  const { world, user } = c.var
  const kind = kindNumbered('cart', form(c).productType)
  return world.purchaseCarts.of(user.userId).flatMap(({ skuId, count }) => {
    // Looks in the whole catalogue, not in `offered`, so goods that can no longer be bought stay
    // in the cart and show their status. Lines whose sku is not found are skipped.
    const found = world.goods.bySku(skuId)
    return found && supplyKind(found.goods) === kind ? [{ ...found, count }] : []
  })
}

mall.post(
  '/api/mobile/purchase-goods-cart/list',
  json,
  signedIn,
  ownUser('id'),
  toStores((c) => {
    // A Map keeps insertion order, so shops appear in the order of their first line in the cart.
    const shops = new Map<string, PurchaseCartShop>()
    for (const { goods, sku, count } of linesOf(c)) {
      const shop = c.var.world.shops.byId(goods.shopId)
      const group = shops.get(goods.shopId) ?? {
        shopId: goods.shopId,
        shopName: shop?.name ?? '',
        shopAddr: shopAddress(shop),
        productList: [],
      }
      // For a shop already present this stores the same object again; for a new one it must
      // happen, or the group would be missing from the response.
      shops.set(goods.shopId, group)
      // The price of a cart line is the sku's `cost`, not its `price`.
      group.productList.push({
        productId: goods.id,
        productName: goods.name,
        productImage: sku.picture,
        repositoryId: sku.id,
        repositoryName: sku.name,
        repositoryPrice: yuan(sku.cost),
        repositoryCount: sku.stock,
        cartCount: count,
        status: statusOf(goods, sku, count),
        deliveryType: goods.delivery,
        buyMinQuantity: minimumOf(goods),
      })
    }
    return ok(c, { shopInfoList: [...shops.values()] })
  }),
)

mall.post(
  '/api/mobile/purchase-goods-cart/getCount',
  json,
  signedIn,
  ownUser('id'),
  toStores((c) => ok(c, linesOf(c).length)),
)

/** Why a quantity is not allowed in the cart. */
function faultOf(goods: Goods, sku: Sku, count: number) {
  // Also stops fractions and NaN, which `Number` gives for text that is not numeric. The later
  // comparisons would let NaN through.
  if (!Number.isInteger(count) || count < 1) return '商品数量不能小于1'
  if (!canBuy(goods, sku)) return '当前商品已停售'
  if (count > sku.stock) return '库存不足'
  // Tested last, so too little stock is reported first. With a minimum of 3 and a stock of 2, no
  // quantity passes: 2 fails here and 3 fails on stock.
  return count < goods.minimum ? `最少购买${goods.minimum}件` : undefined
}

/**
 * `count` here is the imported field rule; in the handlers below, the same name is the requested
 * quantity.
 */
const changeRules = { count, productId: id, repositoryId: id, shopId: id, userId: id }

mall.post(
  '/api/mobile/purchase-goods-cart/add',
  json,
  signedIn,
  ownUser('userId'),
  accepts<PurchaseCartChange & { productType: number }>({ ...changeRules, productType: oneOf(1, 2, 3) }),
  once,
  toStores((c) => {
    const { world, user } = c.var
    const { repositoryId, count, productType } = form<{
      repositoryId: string
      count: number
      productType: number
    }>(c)
    const found = world.goods.bySku(repositoryId)
    const kind = found && supplyKind(found.goods)
    // The stated type must be the goods' real kind, because the cart is listed by kind. Goods
    // without a supply kind are refused whatever number is sent.
    if (!found || !kind || kind !== kindNumbered('cart', productType)) return refuse(c, '商品不存在或已下架')
    const before = world.purchaseCarts.find(user.userId, found.sku.id)?.count ?? 0
    // The limits apply to the quantity in the cart after adding. The added count needs its own
    // test: with 5 in the cart, adding -2 would give 3 and could pass `faultOf`.
    const fault =
      Number(count) < 1 ? '商品数量不能小于1' : faultOf(found.goods, found.sku, before + Number(count))
    if (fault) return refuse(c, fault)
    // Passes on the added count, not the sum: with 2 in the cart and 3 added, 5 is checked but 3
    // is handed over.
    world.purchaseCarts.add(user.userId, { skuId: found.sku.id, count: Number(count) })
    return ok(c, null, '添加成功')
  }),
)

mall.post(
  '/api/mobile/purchase-goods-cart/update',
  json,
  signedIn,
  ownUser('userId'),
  accepts<PurchaseCartChange>(changeRules),
  toStores((c) => {
    const { world, user } = c.var
    const { repositoryId, count } = form<{ repositoryId: string; count: number }>(c)
    const line = world.purchaseCarts.find(user.userId, repositoryId)
    const found = world.goods.bySku(repositoryId)
    if (!line || !found) return refuse(c, '购物车中没有该商品')
    const fault = faultOf(found.goods, found.sku, Number(count))
    if (fault) return refuse(c, fault)
    // Replaces the quantity, unlike adding. This relies on `find` returning the stored line
    // itself, since nothing is written back afterwards.
    line.count = Number(count)
    return ok(c)
  }),
)

mall.post(
  '/api/mobile/purchase-goods-cart/remove',
  json,
  signedIn,
  ownUser('userId'),
  accepts<{ userId: string; repositoryIds: string[] }>({ userId: id, repositoryIds: nested }),
  toStores((c) => {
    const { repositoryIds = [] } = form<{ repositoryIds: string[] }>(c)
    // Without ids the list is empty, and the answer is still a success.
    c.var.world.purchaseCarts.remove(c.var.user.userId, repositoryIds)
    return ok(c, null, '删除成功')
  }),
)
