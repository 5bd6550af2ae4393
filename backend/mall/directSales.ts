import type {
  DirectGoods,
  DirectOrderRequest,
  DirectShopGoods,
  PromotedGoods,
  SharedGoods,
  ZoneGoods,
} from '../../src/common/api/directSales'
import { accepts, count, id, money, nested, oneOf, optional, text, unused, wrongField } from '../accepts'
import { yuan } from '../money'
import { lowestPrice, soldOf, stockOf, supplyKind, type Goods } from '../records/catalogue/goods'
import { shopAddress } from '../records/catalogue/shops'
import { type Call, form, json, listPage, mall, ok, refuse, signedIn } from '../servers'
import { goodsPosterAt, zonePosterAt } from '../sharePictures'
import { switches } from '../switches/page'
import { ordering } from './ordering'
import { salesOf } from './salespeople'

/** Goods sold directly by their maker. */

const onSale = (c: Call) =>
  c.var.world.goods.all.filter((goods) => supplyKind(goods) === 'quick' && goods.state === 'selling')

const figures = (goods: Goods) => ({
  productId: goods.id,
  productName: goods.name,
  productPrice: yuan(lowestPrice(goods)),
  productSalesVolume: soldOf(goods),
})
const shared = (goods: Goods): SharedGoods => ({
  ...figures(goods),
  productImgUrl: goods.pictures[0] ?? '',
  productTotalCount: stockOf(goods),
})

const picturesOf = ({ pictures }: Goods) =>
  pictures.map((productImageUrl, index) => ({ imageId: String(index + 1), productImageUrl }))

const pageOf = <Row>(c: Call, rows: Row[]) => {
  const { pageNo, pageSize } = form(c)
  const { list, hasNextPage } = listPage(rows, pageNo, pageSize)
  return { list, isLastPage: !hasNextPage }
}

mall.post('/api/mobile/vor-product/v3/direct-sales/pageShare', json, signedIn, (c) => {
  const { shareType, productId } = form<{ shareType: number; productId: string }>(c)
  const all = onSale(c)
  const chosen = shareType === 2 ? all.find(({ id }) => id === String(productId)) : undefined
  if (shareType === 2 && !chosen) return refuse(c, '商品不存在或已下架')
  const others = all.filter((goods) => goods !== chosen).map(shared)
  return ok(c, { ...(chosen && shared(chosen)), pageShareDirectSalesProductRspList: pageOf(c, others) })
})

mall.post(
  '/api/mobile/vor-product/v3/direct-sales/product-detail',
  json,
  unused({ productType: oneOf(3) }),
  (c) => {
    const goods = onSale(c).find(({ id }) => id === String(form(c).id))
    if (!goods) return refuse(c, '商品不存在或已下架')
    const shop = c.var.world.shops.byId(goods.shopId)
    return ok<DirectGoods>(c, {
      productId: goods.id,
      productName: goods.name,
      productImageList: picturesOf(goods),
      productMinPrice: yuan(lowestPrice(goods)),
      productTotalCount: stockOf(goods),
      productSalesVolume: soldOf(goods),
      productDetail: goods.detail,
      productRepositoryList: goods.skus.map((sku) => ({
        repositoryId: sku.id,
        repositoryName: sku.name,
        productId: goods.id,
        price: yuan(sku.price),
        count: sku.stock,
        buyMinQuantity: goods.minimum,
        postage: '0.00',
      })),
      shopId: goods.shopId,
      shopName: shop?.name ?? '',
      shopAddress: shopAddress(shop),
      shopLogo: shop?.logo ?? '',
      shopPhone: shop?.phone ?? '',
      isDefaultFranchise: goods.ofMall ?? false,
    })
  },
)

mall.post('/api/common/mobile/vor-product/v3/direct-sales/shop-product', json, (c) => {
  const { shopId, productName = '', shortType, shortField } = form(c)
  const measure = Number(shortField) === 2 ? lowestPrice : soldOf
  const found = onSale(c)
    .filter((goods) => goods.shopId === String(shopId) && goods.name.includes(productName.trim()))
    .sort((a, b) => (measure(a) - measure(b)) * (Number(shortType) === 1 ? 1 : -1))
    .map((goods): DirectShopGoods => ({
      ...figures(goods),
      id: goods.id,
      productImageUrl: goods.pictures[0] ?? '',
    }))
  return ok(c, pageOf(c, found))
})

mall.post('/api/common/mobile/vor-product/v3/direct-sales/page', json, (c) => {
  const { pageNo, pageSize, productName = '' } = form(c)
  const found = onSale(c).filter(({ name }) => name.includes(productName.trim()))
  return ok(
    c,
    listPage(found, pageNo, pageSize).list.map((goods): ZoneGoods => ({
      productId: goods.id,
      productName: goods.name,
      productImgList: picturesOf(goods),
      productMinPrice: yuan(lowestPrice(goods)),
      productSalesVolume: soldOf(goods),
      productTotalCount: stockOf(goods),
      salesman: goods.commission,
    })),
  )
})

mall.post(
  '/api/mobile/order/quick-sale/pre',
  json,
  signedIn,
  accepts<DirectOrderRequest>({
    addressId: text,
    addresseeRole: oneOf(1),
    channel: oneOf(1, 2),
    distributionMode: oneOf(0, 1),
    orderSource: oneOf(2),
    paymentChannel: count,
    products: nested,
    remark: text,
    salesmanId: optional(id),
    addresseeDetailedAddress: optional(text),
    addresseeName: optional(text),
    addresseePhone: optional(text),
    shownAmount: optional(money),
  }),
  ordering<DirectOrderRequest>(
    (sent) => sent.addressId,
    (c, { products, salesmanId, paymentChannel = 1, remark: note, ...sent }) => {
      const { quickSales, users } = c.var.world
      const [wanted] = products ?? []
      const { nickname: consigneeName, phone: consigneePhone, userId } = c.var.user
      // A salesperson who opens their own link buys for themselves.
      const salesman = salesmanId === userId ? undefined : users.byId(salesmanId ?? '')
      const sale = quickSales.saleFor(wanted?.repositoryId, wanted?.quantity ?? 0, salesman)
      if (typeof sale === 'string') return sale
      const wrong = wrongField({
        distributionMode: Number(sent.distributionMode) === (sale.pickUp ? 1 : 0),
        addressId: !sale.pickUp || !sent.addressId,
        channel: Number(sent.channel) === (salesmanId ? 2 : 1),
      })
      if (wrong) return wrong
      const nowhere = { province: '', city: '', county: '', detailed: '' }
      const fetchedBy = sale.pickUp ? { consigneeName, consigneePhone, ...nowhere } : undefined
      return { ...sale, channel: paymentChannel, note, fetchedBy }
    },
  ),
)

/** Goods that salespeople promote with links. */

mall.post('/api/mobile/purchase-product/sales-person/list', json, signedIn, (c) => {
  const { shares } = salesOf(c.var.world)
  const own = shares.filter(({ salesmanId }) => salesmanId === c.var.user.userId)
  return ok(
    c,
    pageOf(
      c,
      onSale(c).map((goods): PromotedGoods => ({
        productId: goods.id,
        imageUrl: goods.pictures[0] ?? '',
        productName: goods.name,
        productTotalCount: stockOf(goods),
        productSalesVolume: soldOf(goods),
        productShareCount: own.filter(({ productId }) => productId === goods.id).length,
        maxPrice: yuan(Math.max(...goods.skus.map(({ price }) => price))),
        salesman: goods.commission,
      })),
    ),
  )
})

mall.post('/api/mobile/product/generate-share-params', json, signedIn, (c) => {
  const { params = '' } = form(c)
  const { shareKeys } = c.var.world
  const existingKey = [...shareKeys].find(([, query]) => query === params)?.[0]
  const key = existingKey ?? crypto.randomUUID().slice(0, 8)
  shareKeys.set(key, params)
  return ok(c, key)
})

/** The web site whose links open the goods in this app. */
switches.get('/h5/goodsDetail', (c) => c.redirect(`/#/goodsDetail${new URL(c.req.url).search}`))

const linkOf = (c: Call) => {
  const { page, scene = '' } = form(c)
  return new URL(`/${page}?scene=${encodeURIComponent(scene)}`, c.req.url).href
}
const posterFields = unused({ width: count, envVersion: oneOf('release') })
mall.post('/api/mobile/vor-product/generate-share-zone-poster', json, signedIn, posterFields, (c) =>
  ok(c, zonePosterAt(linkOf(c))),
)
mall.post('/api/mobile/vor-product/generate-share-product-poster', json, signedIn, posterFields, (c) => {
  const { productImageUrl = '', productName = '', productPrice = '' } = form(c)
  return ok(c, goodsPosterAt({ picture: productImageUrl, name: productName, price: productPrice }, linkOf(c)))
})
