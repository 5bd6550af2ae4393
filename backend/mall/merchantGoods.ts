/*
 * Lets a merchant list, create, edit, restock, shelve and delete the goods of the shop that
 * belongs to the signed-in user. Goods are looked up through ownGoods, so those of another shop
 * count as nonexistent. New and edited goods enter the state "review", and the decision on them is
 * not taken here. Goods with suppliedBy are resold: their owner can shelve them and set their
 * delivery, but routes using ownMade refuse to edit, restock or delete them.
 */
import type {
  GoodsForEdit,
  GoodsGroup,
  GoodsSpecification,
  GoodsSubmission,
  MerchantGoods,
  ShelfRequest,
  SkuValues,
  SpecificationValue,
} from '../../src/common/api/merchantGoods'
import { openPaths } from '../../src/common/api/openPaths'
import { accepts, count, id, oneOf, optional, text, unused, wrongField } from '../accepts'
import { fenOf, yuan } from '../money'
import { productGroups, productTypes } from '../records/catalogue/categories'
import { isOnShelf, shelfState, type Goods, type Sku } from '../records/catalogue/goods'
import type { Shop } from '../records/catalogue/shops'
import { type Call, form, json, listPage, mall, mall2, ok, refuse, signedIn } from '../servers'

/** A merchant's goods. Shoppers see the same records. */

const unknown = '商品不存在'
const shopOf = (c: Call) => c.var.world.shops.ofOwner(c.var.user.userId)
/**
 * A user without a shop gets an empty list, as no shopId equals undefined. The filter makes a new
 * array on every call, so callers may sort it in place without disturbing the world's order.
 */
const ownGoods = (c: Call) => c.var.world.goods.all.filter(({ shopId }) => shopId === shopOf(c)?.id)
const ownOne = (c: Call, id: string | undefined) => ownGoods(c).find((goods) => goods.id === id)
const isBought = ({ suppliedBy }: Goods) => suppliedBy !== undefined
/** A supplier can only change goods of its own, not resold ones. */
const ownMade = (c: Call, id: string | undefined) => {
  const goods = ownOne(c, id)
  return goods && !isBought(goods) ? goods : undefined
}

mall2.post(
  '/api/shop/queryYMProductList',
  signedIn,
  unused({ shopId: text, userId: text, goodsType: oneOf('common') }),
  (c) => {
    const { pageNum, pageSize } = form(c)
    // Sorting before paging keeps the newest goods on the first page.
    const newestFirst = ownGoods(c).sort((a, b) => b.listedAt - a.listedAt)
    const rows = newestFirst.map((goods): MerchantGoods => ({
      productId: goods.id,
      name: goods.name,
      image_url: goods.pictures.join(','),
      sold_out: shelfState(goods),
      salesModeId: isBought(goods) ? 4 : null,
      productRepositories: goods.skus.map(({ stock, price }) => ({ count: stock, price: yuan(price) })),
      deliveryType: goods.delivery,
      reason: goods.refusal ?? null,
      canBuy: goods.state === 'coming' ? 0 : 1,
    }))
    return ok(c, listPage(rows, pageNum, pageSize))
  },
)

const shelfFields = accepts<ShelfRequest>({ productId: id, shelf: oneOf(0, 1, 2), shopType: oneOf(1, 2, 3) })

mall.post('/api/common/Center/shelvesGoods', signedIn, shelfFields, (c) => {
  const { productId, ...sent } = form(c)
  const shelf = Number(sent.shelf)
  const goods = ownOne(c, productId)
  if (!goods) return refuse(c, unknown)
  // The shopType sent must fit the goods: "3" for resold ones, otherwise "1" from a shop with
  // storeType 3 and "2" from other shops. The form values are strings, hence the quotes.
  const ownType = shopOf(c)?.storeType === 3 ? '1' : '2'
  const wrong = wrongField({ shopType: sent.shopType === (isBought(goods) ? '3' : ownType) })
  if (wrong) return refuse(c, wrong)
  // Shelf 0 takes goods down, 1 puts resold goods straight on sale and 2 submits goods for review.
  // Both ways up start from the state "off" and need a delivery type.
  if (shelf === 0) {
    if (!isOnShelf(goods)) return refuse(c, '商品不在上架中')
    goods.state = 'off'
    return ok(c, null, '下架成功')
  }
  if (goods.state !== 'off') return refuse(c, '商品不在下架中')
  // Keeps a merchant's own goods from skipping the review. Resold goods may go on sale directly.
  if (shelf === 1 && !isBought(goods)) return refuse(c, '商品需审核后上架')
  if (!goods.delivery) return refuse(c, '请先设置配送方式')
  goods.state = shelf === 1 ? 'selling' : 'review'
  return ok(c, null, shelf === 1 ? '上架成功' : '已提交审核')
})

mall.post('/api/productSpec/deleteProduct', signedIn, (c) => {
  const goods = ownMade(c, form(c).id)
  if (!goods) return refuse(c, unknown)
  // Goods must be taken down first, so deleting never removes something that is on sale.
  if (goods.state !== 'off') return refuse(c, '请先下架商品')
  c.var.world.goods.remove(goods)
  return ok(c, null, '删除成功')
})

mall.post('/api/editDeliveryType', signedIn, (c) => {
  const { productId, deliveryType } = form(c)
  // ownOne instead of ownMade: delivery is the one detail a reseller may change. The state does
  // not matter here, so goods on sale can be changed without another review.
  const goods = ownOne(c, productId)
  if (!goods) return refuse(c, unknown)
  if (!isDelivery(deliveryType)) return refuse(c, '请选择配送方式')
  goods.delivery = deliveryType
  return ok(c, null, '修改成功')
})

/**
 * Accepts "1", "2" or two of these joined by a comma, as in "1,2". An empty or missing value
 * fails, and the type guard lets callers use the value as a string afterwards.
 */
const isDelivery = (ways: string | undefined): ways is string => /^[12](,[12])?$/.test(ways ?? '')

/** Goods without specifications have a single default one. */
const specificationsOf = ({ specifications, skus }: Goods): GoodsSpecification[] =>
  specifications ?? [
    {
      spec_name: '规格',
      spec_Id: '',
      type: 'text',
      value: skus.map(({ name }) => ({ spec_value_Id: '', spec_value_name: name })),
    },
  ]

mall2.post(openPaths.myShop.queryGoodsForEdit, signedIn, (c) => {
  const goods = ownOne(c, form(c).productId)
  if (!goods) return refuse(c, unknown)
  // canBuy is read from startsLater, not from the state as in the list above, because readGoods
  // turns the submitted canBuy back into startsLater. The setting thus survives loading and saving
  // while the goods are off the shelf.
  return ok(c, {
    productTypeId: goods.typeId,
    productTypeParentId: productTypes.find(({ id }) => id === goods.typeId)?.groupId ?? '',
    name: goods.name,
    image_url: goods.pictures.join(','),
    detail: goods.detail,
    deliveryType: goods.delivery,
    supportNoReasonRefund: goods.refundable ? 1 : 0,
    canBuy: goods.startsLater ? 0 : 1,
    reason: goods.refusal ?? null,
    goodsSpecFormat: specificationsOf(goods),
    repositoryList: goods.skus.map((sku) => ({
      repositoryId: sku.id,
      productName: sku.name,
      cost_price: yuan(sku.cost),
      price: yuan(sku.price),
      personal_price: yuan(sku.marketPrice),
      count: sku.stock,
    })),
  } satisfies GoodsForEdit)
})

/**
 * The largest stock of one SKU, itself allowed, both for submitted goods and for later stock
 * changes.
 */
const maxPieces = 100_000

mall.post('/api/repository/updateCount', json, signedIn, (c) => {
  const { productId, repositoryDetails = [] } = form<{
    productId: string
    repositoryDetails: { repositoryId: string; count: number }[]
  }>(c)
  const goods = ownMade(c, productId)
  if (!goods) return refuse(c, unknown)
  // Each count is a difference, not the new stock: with 5 pieces, -3 leaves 2, while -6 would
  // leave -1 and is refused below. Sales made since the merchant opened the page therefore stay
  // accounted for.
  const changes = repositoryDetails.map(({ repositoryId, count }) => {
    const sku = goods.skus.find(({ id }) => id === repositoryId)
    return sku && { sku, stock: sku.stock + count }
  })
  if (changes.some((change) => !change)) return refuse(c, '商品规格已变更，请刷新后重试')
  // An unchanged stock passes even if it lies outside the range, so such a SKU does not block
  // changes to the others.
  const isPossible = ({ sku, stock }: { sku: { stock: number }; stock: number }) =>
    stock === sku.stock || (stock >= 0 && stock <= maxPieces)
  if (!changes.every((change) => isPossible(change!))) return refuse(c, '库存已变化，请刷新后重试')
  // Runs only after every change has passed, so a refused request leaves all stocks as they were.
  for (const change of changes) change!.sku.stock = change!.stock
  return ok(c, null, '库存设置成功')
})

/** Vouchers, direct sales and franchise goods have their own types, available to shops that already have such goods. */
mall2.post('/api/common/productRelease/selectProductType', signedIn, (c) => {
  const own = ownGoods(c).map(({ typeId }) => typeId)
  // In the group "特色专区" only the types the shop already sells remain. Groups left without types
  // are dropped before the answer.
  const groups = productGroups.map(({ id, name, types }): GoodsGroup => ({
    classify: { id, name },
    children: types
      .filter((type) => name !== '特色专区' || own.includes(type.id))
      .map((type) => ({ id: type.id, name: type.name })),
  }))
  return ok(
    c,
    groups.filter(({ children }) => children.length),
  )
})

type SentSku = Omit<SkuValues, 'count'> & {
  productName: string
  count: number
  goodsSpecFormat: SpecificationValue[]
}
/**
 * Accepts yuan with up to two decimals: "12", "12.5" and "12.50" pass, while "12.", ".5", "-1" and
 * "1.234" do not. Zero is allowed.
 */
const isPrice = (price: string) => /^\d+(\.\d\d?)?$/.test(price)
const isStock = (count: number, least: number) =>
  Number.isInteger(count) && count >= least && count <= maxPieces

/** Reads and checks submitted goods. Returns the reason when they are invalid. */
function readGoods(c: Call, former: Sku[] = []) {
  // All values of the form arrive as strings; specifications and SKU rows are JSON within them. A
  // string as the result is the message for a refusal and an object is success, so callers must
  // test with typeof before using it.
  const sent = form<Record<keyof GoodsSubmission, string>>(c)
  const { name = '', image_url: images = '', detail = '', deliveryType, productTypeId = '' } = sent
  const pictures = images.split(',').filter(Boolean)
  const specifications = JSON.parse(sent.goodsSpecFormat ?? '[]') as GoodsSpecification[]
  const rows = JSON.parse(sent.repositoryList ?? '[]') as SentSku[]
  // A sold-out specification may stay at 0.
  const minOf = (sku: string) => (former.some(({ name }) => name === sku) ? 0 : 1)
  // A row needs three valid prices and a whole number of pieces. SKUs whose name is not among the
  // former ones need at least 1 piece.
  const isWhole = ({ productName, cost_price, price, personal_price, count }: SentSku) =>
    [cost_price, price, personal_price].every(isPrice) && isStock(count, minOf(productName))

  if (!productTypes.some(({ id }) => id === productTypeId)) return '请选择商品分类'
  // The limit of 64 applies to the name as sent, including outer spaces that are trimmed off
  // later.
  if (!name.trim() || name.length > 64) return '请输入商品名称'
  if (!pictures.length || pictures.length > 5) return '请上传商品图片'
  if (!detail) return '请添加商品详情'
  if (!isDelivery(deliveryType)) return '请选择配送方式'
  if (!rows.length || !rows.every(isWhole)) return '您有未填写的规格参数或填写正确的规格参数'
  const values = specifications.flatMap(({ value }) => value)
  // Values stored by the shop have an id, typed ones an empty `spec_value_Id`.
  const isTyped = ({ spec_value_name: name }: SpecificationValue) =>
    values.some((value) => value.spec_value_name === name && !value.spec_value_id)
  // The two spellings differ on purpose of the check: a stored value carries spec_value_id and
  // must leave out spec_value_Id, while a typed one must send spec_value_Id as an empty string.
  // Values inside the rows are judged by the specification value of the same name.
  const hasItsId = (value: SpecificationValue) => value.spec_value_Id === (isTyped(value) ? '' : undefined)
  const wrong = wrongField({
    spec_Id: specifications.every(({ spec_Id }) => typeof spec_Id === 'string'),
    spec_value_Id: [...values, ...rows.flatMap((row) => row.goodsSpecFormat)].every(hasItsId),
  })
  if (wrong) return wrong
  // Every valid submission goes to review. The undefined refusal is needed too: Object.assign in
  // updateGoods copies it over the reason of an earlier refusal.
  return {
    goods: {
      typeId: productTypeId,
      name: name.trim(),
      pictures,
      detail,
      delivery: deliveryType,
      refundable: sent.supportNoReasonRefund === '1',
      startsLater: sent.canBuy === '0',
      specifications,
      state: 'review',
      refusal: undefined,
    } satisfies Partial<Goods>,
    rows,
  }
}

/** Whether the shop is a supplier, whose goods are sold to franchise stores. */
const isFactory = ({ storeType }: Shop) => storeType === 3

/** Existing SKUs keep their record, since carts and orders refer to it. */
const skusOf = (c: Call, rows: SentSku[], picture: string, former: Sku[] = []) =>
  rows.map((row): Sku => {
    // Rows are matched by name, so renaming a specification creates a new SKU with a fresh id and
    // no sales. Former SKUs without a matching row drop out of the goods.
    const same = former.find(({ name }) => name === row.productName)
    // Writes into the existing object, so references held elsewhere see the new values, and fields
    // not named here, such as id and sold, are kept.
    return Object.assign(same ?? { id: c.var.world.goods.nextSkuId(), sold: 0 }, {
      name: row.productName,
      price: fenOf(row.price),
      cost: fenOf(row.cost_price),
      marketPrice: fenOf(row.personal_price),
      stock: row.count,
      picture,
    })
  })

const goodsFields = unused({ productId: optional(text), shopType: oneOf(2), salesVirtual: count })
mall.post('/api/center/addProduct', signedIn, goodsFields, (c) => {
  const shop = shopOf(c)
  if (!shop) return refuse(c, '店铺不存在')
  const sent = readGoods(c)
  if (typeof sent === 'string') return refuse(c, sent)
  const goods = c.var.world.goods.add({
    ...sent.goods,
    shopId: shop.id,
    point: '',
    productType: 0,
    commission: 5,
    franchise: isFactory(shop),
    minimum: 1,
    supportsPoints: false,
    listedAt: Date.now(),
    skus: [],
  })
  // Filled in after add() because the SKUs use the stored goods' first picture. readGoods has
  // ensured that there is at least one.
  goods.skus = skusOf(c, sent.rows, goods.pictures[0]!)
  return ok(c, null, '已提交审核')
})

mall.post('/api/center/updateGoods', signedIn, goodsFields, (c) => {
  const goods = ownMade(c, form(c).productId)
  const shop = shopOf(c)
  if (!goods || !shop) return refuse(c, unknown)
  // Goods on sale or under review cannot be edited, so what is being sold or judged stays as it
  // is.
  if (goods.state !== 'off' && goods.state !== 'refused') return refuse(c, '请先下架商品再编辑')
  // The current SKUs are passed along so that a sold-out one may be saved with 0 pieces.
  const sent = readGoods(c, goods.skus)
  if (typeof sent === 'string') return refuse(c, sent)
  Object.assign(goods, sent.goods)
  // Only ever switches the mark on: goods that already are franchise goods keep it whatever their
  // type.
  goods.franchise ||= goods.productType === 0 && isFactory(shop)
  // Must follow the Object.assign above, so that the SKUs get the newly submitted first picture.
  goods.skus = skusOf(c, sent.rows, goods.pictures[0]!, goods.skus)
  return ok(c, null, '已提交审核')
})
