/*
 * Answers the requests with which shoppers look up shops, watch the videos of their goods, collect
 * shops and browse goods by shop. Each handler reads its input, finds records in c.var.world and
 * replies through ok or refuse. Lookups by shopNamed hide shops that have not opened, while the
 * search goes by isOpen instead. Collected shops are kept in world.collections under the user's id
 * and the kind 'SHOP', which the check, add and remove requests share, so these three run behind
 * signedIn and ownUser.
 */
import type { GoodsSorting } from '../../src/common/api/goods'
import type {
  GoodsVideoItem,
  PointGood,
  ShopCard,
  ShopFront,
  ShopQualification,
} from '../../src/common/api/shops'
import { openPaths } from '../../src/common/api/openPaths'
import { oneOf, text, unused } from '../accepts'
import { yuan } from '../money'
import { isListed, lowestPrice, soldOf, stockOf } from '../records/catalogue/goods'
import { hasOpened, isOpen, shopAddress, type Shop } from '../records/catalogue/shops'
import { type Call, form, json, listPage, mall, mall2, ok, ownUser, refuse, signedIn } from '../servers'
import { holds, onShelves, sorted } from './goodsViews'

/** Shops as shoppers see them, and collected shops. */

const shopFront = (shop: Shop): ShopFront => ({
  id: shop.id,
  logoUrl: shop.logo,
  name: shop.name,
  address: shopAddress(shop),
  phone: shop.phone,
})

/**
 * Tests the id and hasOpened together, so a shop that has not opened gives undefined just like an
 * unknown id, and callers answer both with the same refusal.
 */
const shopNamed = (c: Call) =>
  c.var.world.shops.all.find((shop) => shop.id === form(c).shopId && hasOpened(shop))

// Sends the shop as a list of one, unlike the points mall request further down, which sends the
// bare object.
mall.post(openPaths.shops.queryShop, (c) => {
  const shop = shopNamed(c)
  return shop ? ok(c, [shopFront(shop)]) : refuse(c, '店铺不存在')
})

mall.post('/api/shop/queryShopQualification', signedIn, (c) => {
  const shop = shopNamed(c)
  if (!shop) return refuse(c, '店铺不存在')
  const { documents } = shop
  // The details are sealed with the call's cipher, so the client has to open them before use.
  // Documents that the shop lacks go out as empty strings, not as absent fields.
  return ok(
    c,
    c.var.cipher.seal({
      logoUrl: shop.logo,
      companyName: shop.companyName,
      shopName: shop.name,
      realName: shop.realName,
      businessImageUrl: documents.businessImageUrl ?? '',
      foodBusinessLicenseUrl: documents.foodBusinessLicenseUrl ?? '',
      foodProductionLicenseUrl: documents.foodProductionLicenseUrl ?? '',
      productReportUrl: documents.productReportUrl ?? '',
      otherQualification: documents.otherQualification ?? '',
    } satisfies ShopQualification),
  )
})

mall2.post(openPaths.shops.searchShops, unused({ userId: text, shopTypeId: oneOf(9) }), (c) => {
  const { shopName, pageNum, pageSize } = form(c)
  // Filtering comes before paging, so the pages count matching open shops only.
  const found = c.var.world.shops.all.filter((shop) => isOpen(shop) && holds(shop.name, shopName))
  return ok(
    c,
    listPage(
      found.map((shop): ShopCard => ({
        id: shop.id,
        name: shop.name,
        address: shopAddress(shop),
        avatar: shop.logo,
      })),
      pageNum,
      pageSize,
    ),
  )
})

mall.post('/api/common/mobile/product/shop-video-list', json, (c) => {
  const { goods, shops } = c.var.world
  const shop = shops.byId(String(form(c).id))
  if (!shop) return refuse(c, '店铺不存在')
  // flatMap filters and maps in one pass: goods of another shop, without a video or not listed
  // give an empty array and drop out. Goods with id '7' give the video id 'v7' and keep '7' as
  // productId.
  const videos = goods.all.flatMap((each): Omit<GoodsVideoItem, 'videoType'>[] =>
    each.shopId === shop.id && each.video && isListed(each)
      ? [
          {
            id: `v${each.id}`,
            aiVideoUrl: each.video,
            videoImg: each.pictures[0] ?? '',
            productId: each.id,
            productName: each.name,
            productPrice: yuan(lowestPrice(each)),
            productType: each.productType,
            productCount: stockOf(each),
          },
        ]
      : [],
  )
  return ok(c, { shopProductVideoVos: videos, videoUrl: shop.video ?? '' })
})

// A refusal here is the answer "not collected", not a failure.
mall2.post(openPaths.shops.isShopCollected, signedIn, ownUser('userId'), (c) =>
  c.var.world.collections.has(c.var.user.userId, 'SHOP', form(c).shopId ?? '') ? ok(c) : refuse(c, '未收藏'),
)

mall.post(openPaths.shops.collectShop, signedIn, ownUser('userId'), (c) => {
  const shop = c.var.world.shops.byId(form(c).shopId)
  if (!shop) return refuse(c, '店铺不存在')
  c.var.world.collections.add(c.var.user.userId, 'SHOP', shop.id)
  return ok(c, null, '收藏成功')
})

mall.post(openPaths.shops.cancelShopCollect, signedIn, ownUser('userId'), (c) => {
  const { shopIds } = form(c)
  if (!shopIds) return refuse(c, '请选择店铺')
  // The ids arrive joined by commas: '3,8' removes '3' and then '8'. They are not looked up in
  // world.shops first.
  for (const id of shopIds.split(',')) c.var.world.collections.remove(c.var.user.userId, 'SHOP', id)
  return ok(c, null, '取消收藏成功')
})

/** The franchise store whose goods are paid for with vouchers. */
const voucherMall = (c: Call) => c.var.world.shops.byId('502')

mall.post('/api/queryPointsMall', (c) => {
  const shop = voucherMall(c)
  return ok(c, shop && shopFront(shop))
})

mall.post('/api/center/pageIntegralGoods', json, (c) => {
  // Whatever is left after these four fields goes to sorted as the order, so a new filter field
  // has to be taken out here too.
  const { id, productType, pageNum, pageSize, ...order } = form<Record<string, string> & GoodsSorting>(c)
  // Number turns '3' into 3 for the strict comparison. A missing productType becomes NaN, which
  // equals nothing, so the list is then empty.
  const found = onShelves(c.var.world).filter(
    (each) => each.shopId === id && each.productType === Number(productType),
  )
  // Sorts all matches before listPage cuts out a page, so the order holds across pages.
  const rows = sorted(found, order).map((each): PointGood => ({
    id: each.id,
    image_url: each.pictures[0] ?? '',
    name: each.name,
    salesModeId: each.salesModeId ?? null,
    productType: each.productType,
    sales_volume: soldOf(each),
    price: yuan(lowestPrice(each)),
  }))
  return ok(c, listPage(rows, pageNum, pageSize))
})
