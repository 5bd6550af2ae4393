import type { CategoryGoods, ProductType, ThemeGoods } from '../../src/common/api/zones'
import { id, oneOf, optional, unused } from '../accepts'
import { yuan } from '../money'
import { picture } from '../pictures'
import { productGroups } from '../records/catalogue/categories'
import { cheapest, lowestPrice, soldOf, type Goods } from '../records/catalogue/goods'
import { form, json, listPage, mall, ok, okText } from '../servers'
import { onShelves } from './goodsViews'

/** Goods by group and type, and the themed areas for new and bestselling goods. */

mall.post('/api/index/product/selectAreaList', unused({ type: oneOf(1) }), (c) =>
  ok(
    c,
    listPage(
      productGroups.map(({ id, name, emoji }, index) => ({
        id,
        detail_image: picture.banner(name, '产地直采 · 天天低价', emoji, index, 540, 200),
      })),
      1,
      productGroups.length,
    ),
  ),
)

const typesOf = (groupId: unknown): ProductType[] =>
  (productGroups.find(({ id }) => id === String(groupId))?.types ?? []).map(({ id, name }) => ({ id, name }))

mall.post('/api/common/mobile/product-type/listByGroupId', json, (c) => ok(c, typesOf(form(c).id)))

mall.post('/api/common/mobile/product/listByType', json, unused({ groupId: optional(id) }), (c) => {
  const { productTypeId, pageNo, pageSize } = form(c)
  const found = onShelves(c.var.world).filter(({ typeId }) => typeId === String(productTypeId))
  const rows = found.map((goods): CategoryGoods => ({
    id: `${goods.typeId}-${goods.id}`,
    productId: goods.id,
    productImageUrl: goods.pictures[0] ?? '',
    productName: goods.name,
    deliveryType: goods.delivery,
    price: yuan(lowestPrice(goods)),
    personalPrice: yuan(cheapest(goods).marketPrice),
    productType: goods.productType,
  }))
  return ok(c, listPage(rows, pageNo, pageSize))
})

/**
 * New goods have a first type of their own, with one subtype of each group of goods. All other types have their own
 * subtypes.
 */
const newGoods = 61
const season = '796'

mall.post('/api/common/home/page/query/theme-area-type', json, (c) => {
  const { id, pid } = form(c)
  const groups = productGroups.map((group): ProductType => ({ id: group.id, name: group.name }))
  if (Number(id) !== newGoods) return okText(c, groups)
  if (!Number(pid)) return okText(c, [{ id: season, name: '应季推荐' }, ...groups])
  return okText(
    c,
    String(pid) === season ? groups.slice(0, 5).flatMap(({ id }) => typesOf(id)[0] ?? []) : typesOf(pid),
  )
})

mall.post('/api/common/home/page/query/theme-area-product', json, (c) => {
  const { id, typeId = '', sort, pageNo, pageSize } = form(c)
  const ofType = ({ typeId: own }: Goods) => own === String(typeId) || own.slice(0, -2) === String(typeId)
  const found = onShelves(c.var.world).filter((goods) => goods.state === 'selling' && ofType(goods))
  const newest = Number(id) === newGoods && Number(sort) === 2
  const rows = found
    .toSorted((a, b) => (newest ? b.listedAt - a.listedAt : soldOf(b) - soldOf(a)))
    .map((goods): ThemeGoods => ({
      productId: goods.id,
      productName: goods.name,
      imageUrl: goods.pictures[0] ?? '',
      price: yuan(lowestPrice(goods)),
      originalPrice: yuan(cheapest(goods).marketPrice),
      productType: goods.productType,
      deliveryType: goods.delivery,
      sellNum: soldOf(goods),
    }))
  return okText(c, listPage(rows, pageNo, pageSize).list)
})
