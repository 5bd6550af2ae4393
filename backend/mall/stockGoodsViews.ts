import type { StockGoods } from '../../src/common/api/stockGoods'
import { yuan } from '../money'
import { shelfState, type Goods } from '../records/catalogue/goods'
import { flag } from './goodsViews'

/** Goods between suppliers and franchise stores, in the format for both sides. Each side adds the goods' origin. */
export function stockGoods(goods: Goods): StockGoods {
  const [first] = goods.skus
  return {
    id: goods.id,
    name: goods.name,
    imageUrl: goods.pictures[0],
    productType: goods.productType,
    soldOut: shelfState(goods),
    deliveryType: goods.delivery,
    price: yuan(first?.price ?? 0),
    costPrice: yuan(first?.cost ?? 0),
    repository: goods.skus.map((sku) => ({
      id: sku.id,
      product_detail_group_name: sku.name,
      count: sku.stock,
      price: yuan(sku.price),
      cost_price: yuan(sku.cost),
      can_buy: flag(!sku.stopped),
    })),
  }
}
