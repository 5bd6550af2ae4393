import type { DirectGoods, DirectShopGoods, SharedGoods } from '../../src/common/api/directSales'
import { lowestPrice, soldOf, stockOf, supplyKind, type Goods } from '../records/catalogue/goods'
import { shopAddress } from '../records/catalogue/shops'
import { form, listPage, mall, ok, refuse, signedIn, type Call } from '../servers'
import { yuan } from './goodsViews'

/** Goods that their maker sells directly. */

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

const pageOf = <Row>(c: Call, rows: Row[]) => {
  const { pageNo, pageSize } = form(c)
  const { list, hasNextPage } = listPage(rows, pageNo, pageSize)
  return { list, isLastPage: !hasNextPage }
}

mall.post('/api/mobile/vor-product/v3/direct-sales/pageShare', signedIn, (c) => {
  const { shareType, productId } = form<{ shareType: number; productId: string }>(c)
  const all = onSale(c)
  const chosen = shareType === 2 ? all.find(({ id }) => id === String(productId)) : undefined
  if (shareType === 2 && !chosen) return refuse(c, '商品不存在或已下架')
  const others = all.filter((goods) => goods !== chosen).map(shared)
  return ok(c, { ...(chosen && shared(chosen)), pageShareDirectSalesProductRspList: pageOf(c, others) })
})

mall.post('/api/mobile/vor-product/v3/direct-sales/product-detail', signedIn, (c) => {
  const goods = onSale(c).find(({ id }) => id === String(form(c).id))
  if (!goods) return refuse(c, '商品不存在或已下架')
  const shop = c.var.world.shops.byId(goods.shopId)
  return ok<DirectGoods>(c, {
    productId: goods.id,
    productName: goods.name,
    productImageList: goods.pictures.map((productImageUrl, index) => ({
      imageId: String(index + 1),
      productImageUrl,
    })),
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
    isDefaultFranchise: false,
  })
})

mall.post('/api/common/mobile/vor-product/v3/direct-sales/shop-product', (c) => {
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
