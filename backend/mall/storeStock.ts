import type { FormerSupplier, StockGoods } from '../../src/common/api/stockGoods'
import { isShelved, type Goods } from '../records/catalogue/goods'
import { shopAddress } from '../records/catalogue/shops'
import { stockOfStore } from '../records/catalogue/storeStock'
import { form, listPage, mall, ok, signedIn, type Call } from '../servers'
import { flag, holds } from './goodsViews'
import { stockGoods } from './stockGoodsViews'

/** What the user's franchise store has bought of its suppliers: shoppers find the same goods. */

/** The latest first. */
function bought(c: Call) {
  const { goods, shops } = c.var.world
  const store = shops.ofOwner(c.var.user.userId)
  return store ? stockOfStore(goods, store.id).sort((a, b) => b.listedAt - a.listedAt) : []
}

function boughtGoods(c: Call, goods: Goods): StockGoods {
  const supplier = c.var.world.shops.byId(goods.suppliedBy?.shopId)
  return {
    ...stockGoods(goods),
    factoryId: supplier?.id,
    factoryName: supplier?.name,
    factoryProvinceName: supplier?.province,
    factoryCityName: supplier?.city,
    factoryAreaName: supplier?.county,
  }
}

mall.post('/api/store/goods/pagePurchaseGoods', signedIn, (c) => {
  const sent = form<Record<string, string | number>>(c)
  const { pageNum, pageSize, productType = '', soldOut = '', productName = '', shopId = '' } = sent
  const found = bought(c).filter(
    (goods) =>
      (productType === '' || goods.productType === productType) &&
      (soldOut === '' || flag(isShelved(goods)) === soldOut) &&
      (shopId === '' || goods.suppliedBy?.shopId === shopId) &&
      holds(goods.name, String(productName)),
  )
  const { list, hasNextPage } = listPage(found, pageNum, pageSize)
  return ok(c, { list: list.map((goods) => boughtGoods(c, goods)), isLastPage: !hasNextPage })
})

mall.post('/api/mobile/shop/listStore', signedIn, (c) => {
  const { pageNo, pageSize, shopName } = form(c)
  const ids = new Set(bought(c).map(({ suppliedBy }) => suppliedBy?.shopId))
  const suppliers = [...ids]
    .flatMap((id) => c.var.world.shops.byId(id) ?? [])
    .filter(({ name }) => holds(name, shopName))
  const { list, hasNextPage } = listPage(suppliers, pageNo, pageSize)
  return ok(c, {
    list: list.map((shop): FormerSupplier => ({
      shopId: shop.id,
      shopName: shop.name,
      shopAddr: shopAddress(shop),
      shopImage: shop.logo,
    })),
    isLastPage: !hasNextPage,
  })
})
