/*
 * Turns catalogue records into the shapes the shop API answers with, and picks which goods a list
 * shows. The view functions read the world and leave its records unchanged. goodsRecord and
 * flashGoodsRecord both build on described, while goodsStock and productDetails share skuRecord,
 * so the two agree on how many pieces can be had. Lists start from onShelves or listed and can
 * then pass through findGoods and sorted before goodsCard shapes each entry.
 */
import type {
  GoodsComment,
  GoodsSorting,
  GoodsRecord,
  ProductDetails,
  GoodsShop,
  GoodsStock,
  SkuRecord,
} from '../../src/common/api/goods'
import type { GoodsCardItem } from '../../src/common/goods/goodsCard'
import { timeText } from '../dates'
import { yuan } from '../money'
import type { Comment } from '../records/catalogue/comments'
import type { FlashItem } from '../records/catalogue/flashSales'
import { productTypes } from '../records/catalogue/categories'
import {
  isListed,
  isOnShelf,
  lowestPrice,
  soldOf,
  supplyKind,
  type Goods,
  type Sku,
} from '../records/catalogue/goods'
import { isOpen, shopAddress } from '../records/catalogue/shops'
import type { User } from '../records/users'
import type { World } from '../records/world'

/** Goods in the format of the responses. */

export const flag = (value: boolean | undefined) => (value ? 1 : 0)
/**
 * Only the state "coming" gives 0. Stopped goods still get 1 here; skuRecord blocks them by
 * reporting a count of 0.
 */
const canBuy = (goods: Goods) => flag(goods.state !== 'coming')

/**
 * Price and sales come from lowestPrice and soldOf, the same functions sorted() compares by, so
 * the figures on the cards agree with the order of a sorted list.
 */
export const goodsCard = (goods: Goods): GoodsCardItem => ({
  id: goods.id,
  name: goods.name,
  image_url: goods.pictures[0],
  price: yuan(lowestPrice(goods)),
  realSales: soldOf(goods),
  can_buy: canBuy(goods),
  salesModeId: goods.salesModeId ?? null,
  productType: goods.productType,
})

/**
 * The shop may not be found. The id is then still sent and the text fields fall back to empty
 * strings, so callers can read shop.phone without a check.
 */
function goodsShop(world: World, { shopId }: Goods): GoodsShop {
  const shop = world.shops.byId(shopId)
  return {
    id: shopId,
    name: shop?.name ?? '',
    address: shopAddress(shop),
    phone: shop?.phone ?? '',
    logoUrl: shop?.logo ?? '',
  }
}

/** Fields shared by ordinary goods and flash sales. */
function described(world: World, goods: Goods, user?: User) {
  const shop = goodsShop(world, goods)
  // mapComments holds at most the first comment as a preview, while comment_num counts them all.
  // "product" is the goods id, which matters for flash sales, where "id" is the sale item instead.
  return {
    image_url: goods.pictures[0] ?? '',
    shop,
    customer_service_phone: shop.phone,
    delivery_type: goods.delivery,
    collection: flag(world.collections.has(user?.userId, 'PRODUCT', goods.id)),
    mapComments: world.comments.of(goods).slice(0, 1).map(comment),
    comment_num: world.comments.of(goods).length,
    detail: goods.detail,
    product: goods.id,
  } as const
}

/**
 * Ids are positions counted from 1 within the array passed in, so they identify a picture in one
 * response and not across different slices.
 */
const media = (pictures: string[]) =>
  pictures.map((imageUrl, index) => ({ id: String(index + 1), imageUrl, mediaTypeEnum: 'IMAGE' as const }))

/**
 * The last picture is set apart as productImg and the gallery video goes second. Pictures a, b, c,
 * d with video v give productImages a, v, b, c and productImg d. A single picture a serves as
 * both. Note that sold_out is 1 while the goods are on the shelf.
 */
export function goodsRecord(world: World, goods: Goods, user?: User): GoodsRecord {
  // Without pictures "first" becomes an empty string, which is falsy, so productImages ends up
  // empty even if there is a gallery video.
  const [first = '', ...others] = media(goods.pictures)
  return {
    ...described(world, goods, user),
    id: goods.id,
    name: goods.name,
    productImages: first ? [first, ...videoAmongPictures(goods), ...others.slice(0, -1)] : [],
    productImg: goods.pictures.at(-1) ?? '',
    sold_out: flag(isOnShelf(goods)),
    can_buy: canBuy(goods),
    productType: goods.productType,
  }
}

/**
 * Returns an array so that goodsRecord can spread it: without a video it adds nothing. The video's
 * address travels in imageUrl, told apart by mediaTypeEnum.
 */
const videoAmongPictures = ({ galleryVideo }: Goods) =>
  galleryVideo ? [{ id: 'video', imageUrl: galleryVideo, mediaTypeEnum: 'VIDEO' as const }] : []

/**
 * Here the first picture is set apart, not the last as in goodsRecord: a, b, c give productImg a
 * and productImages b, c. Three ids take part: "id" is the sale item, "product" the goods and
 * "productId" the SKU on sale.
 */
export function flashGoodsRecord(world: World, item: FlashItem, user?: User): GoodsRecord {
  const { goods, sku } = item
  return {
    ...described(world, goods, user),
    id: item.id,
    productName: goods.name,
    productImages: media(goods.pictures.slice(1)),
    productImg: goods.pictures[0] ?? '',
    sold_out: 1,
    productType: 2,
    seckillQuantity: item.stock,
    seckillPrice: item.price,
    retailPrice: sku.price,
    productId: sku.id,
    productDetailGroupName: sku.name,
    startTimePeriod: timeText(item.frame.startsAt),
    countDown: timeText(item.frame.endsAt),
  }
}

/**
 * Stopping either the goods or the SKU hides the stock without changing the record: 12 pieces in
 * stock are reported as 0, and as 12 again once neither is stopped.
 */
const skuRecord = (goods: Goods, sku: Sku): SkuRecord => ({
  id: sku.id,
  count: goods.state === 'stopped' || sku.stopped ? 0 : sku.stock,
  price: yuan(sku.price),
  can_buy: canBuy(goods),
  buy_min_quantity: goods.minimum,
  img: sku.picture,
  product_image_url: sku.picture,
  product_detail_group_name: sku.name,
  shop_id: goods.shopId,
  product_id: goods.id,
  product_name: goods.name,
})

export function goodsStock(world: World, goods: Goods, user?: User): GoodsStock {
  const sold = soldOf(goods)
  // Cost prices go only to a signed-in owner of a shop with storeType 2, and only for goods that
  // have a supply kind. In other cases this value is falsy, and spreading it below adds no
  // cost_price field.
  const forStore = user && world.shops.ofOwner(user.userId)?.storeType === 2 && supplyKind(goods)
  return {
    repository: goods.skus.map((sku) => ({
      ...skuRecord(goods, sku),
      ...(forStore && { cost_price: yuan(sku.cost) }),
    })),
    collection: flag(world.collections.has(user?.userId, 'PRODUCT', goods.id)),
    limit: 0,
    sales_volume: sold,
    realSales: sold,
    salesSwitch: 1,
    videoImg: goods.video ? (goods.pictures[0] ?? '') : '',
    aiVideoUrl: goods.video ?? '',
  }
}

/**
 * Only the count is taken from skuRecord, so that stopped SKUs show 0 here just as they do in
 * goodsStock.
 */
export const productDetails = (world: World, goods: Goods): ProductDetails => {
  const { name, address } = goodsShop(world, goods)
  return {
    productName: goods.name,
    productImage: goods.pictures[0] ?? '',
    deliveryType: goods.delivery,
    shopId: goods.shopId,
    shopName: name,
    shopAddress: address,
    productRepositoryList: goods.skus.map((sku) => ({
      repositoryId: sku.id,
      repositoryName: sku.name,
      price: yuan(sku.price),
      count: skuRecord(goods, sku).count,
    })),
  }
}

export const comment = ({ id, avatar, nickname, stars, text, pictures, at }: Comment): GoodsComment => ({
  id,
  avatar,
  nick_name: nickname,
  status: stars,
  content: text,
  imgList: pictures.map((image_url) => ({ image_url })),
  create_time: timeText(at).slice(0, 16),
})

/** Goods that are on sale now or soon, in open shops. */
export function onShelves({ goods, shops }: World) {
  // The set of open shops is built once, so each of the goods needs a single lookup instead of a
  // search through the shops.
  const open = new Set(shops.all.filter(isOpen).map(({ id }) => id))
  return goods.all.filter((each) => isListed(each) && open.has(each.shopId))
}

/** Goods that lists may show, without those that only salespeople recommend. */
export const listed = (world: World) => onShelves(world).filter(({ productType }) => productType !== 3)

/** Sorts by a list's tab. "all" keeps the default order. */
export function sorted(goods: Goods[], { type, desc }: Partial<GoodsSorting>) {
  // Any other tab, or none, leaves no value to compare, and the very array passed in is returned,
  // not a copy.
  const value = type === 'price' ? lowestPrice : type === 'sales_volume' ? soldOf : undefined
  if (!value) return goods
  // Anything but "desc", including a missing value, sorts in ascending order.
  const direction = desc === 'desc' ? -1 : 1
  // toSorted leaves the given array alone, and goods with equal values keep their earlier order in
  // both directions.
  return goods.toSorted((a, b) => direction * (value(a) - value(b)))
}

/** Whether a text contains every word of a search, in any order. Words may be written together, as in "苹果烟台". */
export function holds(text: string, sought = '') {
  const own = text.toLowerCase()
  // Tries each cut that leaves at least two characters on both sides. Four characters can be cut
  // only in the middle, five after the second or third, and words of up to three characters are
  // never cut.
  const halves = (word: string) => {
    for (let at = 2; at <= word.length - 2; at++)
      if (own.includes(word.slice(0, at)) && own.includes(word.slice(at))) return true
    return false
  }
  // A search of nothing but spaces becomes one empty word, which every text includes, so it
  // matches everything.
  const words = sought.trim().toLowerCase().split(/\s+/)
  return words.every((word) => own.includes(word) || halves(word))
}

const typeNames = new Map(productTypes.map(({ id, name }) => [id, name]))

/** Goods by a part of their name, followed by those whose category matches: "水果" finds apples. */
export function findGoods(goods: Goods[], sought?: string) {
  // Matches by name come first. The second filter leaves these out, so nothing appears twice.
  const byName = goods.filter(({ name }) => holds(name, sought))
  // Name and category are joined into one text, so a search may mix both: "水果 烟台" finds goods
  // named "烟台苹果" in the category "水果", although neither text holds both words.
  const byType = goods.filter(
    ({ name, typeId }) => !holds(name, sought) && holds(`${name} ${typeNames.get(typeId)}`, sought),
  )
  return [...byName, ...byType]
}
