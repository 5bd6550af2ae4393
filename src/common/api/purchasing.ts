import type { ListPage, Paging } from '../reply'
import type { Services } from '../services'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/** A supplier of franchise stores. */
export interface Supplier {
  /** The id of the supplier's shop. */
  id: string
  name: string
  address: string
  logoUrl: string
}

/** A supplier's company profile. Fields with several picture URLs join them by commas. */
export interface EnterpriseProfile {
  shopId: string
  shopName: string
  shopUserName: string
  shopPhone: string
  shopAddr: string
  description: string
  honor: string
  foodBusinessLicenseUrl: string
  foodProductionLicenseUrl: string
  productReportUrl: string
  liquorLicenseUrl: string
  businessImageUrl: string
  otherQualification: string
}

/** A specification that franchise stores can buy. Servers use either spelling of some fields. */
export interface PurchaseSkuRecord {
  id: string
  productDetailGroupName?: string
  product_detail_group_name?: string
  /** The store's purchase price. */
  costPrice?: Yuan
  cost_price?: Yuan
  /** The retail price, in money or vouchers. */
  price?: Yuan
  /** The market price. */
  personalPrice?: Yuan
  count?: number
  /** 0 when sales have been stopped. */
  canBuy?: 0 | 1
  can_buy?: 0 | 1
  buyMinQuantity?: number
  product_image_url?: string
}

/** Goods that franchise stores can buy. Servers use either spelling of some fields. */
export interface PurchaseGoods {
  id: string
  name: string
  imageUrl?: string
  image_url?: string
  /** 1 goods for pick-up vouchers, 3 quick-sale goods. */
  productType?: number
  /** Same format as `delivery_type` in `GoodsRecord`. */
  deliveryType?: string
  shopId?: string
  shop_id?: string
  shopName?: string
  shop_name?: string
  shop_address?: string
  productRepositories?: PurchaseSkuRecord[]
  repository?: PurchaseSkuRecord[]
  /** The description, as HTML. */
  detail?: string
}

export interface PurchaseCartLine {
  productId: string
  productName: string
  productImage: string
  /** The specification's id, used to change and remove the line. */
  repositoryId: string
  repositoryName: string
  repositoryPrice: Yuan
  /** The supplier's stock. */
  repositoryCount: number
  cartCount: number
  /** 1 available, 2 expired, 3 off the shelf, 4 discontinued, 5 sold out, 6 fewer in stock than in the cart. */
  status: 1 | 2 | 3 | 4 | 5 | 6
  deliveryType: string
  buyMinQuantity: number
}

export interface PurchaseCartShop {
  shopId: string
  shopName: string
  shopAddr: string
  productList: PurchaseCartLine[]
}

/** Selects one of the carts. `productType` is the `cart` number in `goodsKinds`. */
interface CartOf {
  /** The user's id. */
  id: string
  productType: number
}

export interface PurchaseCartChange {
  count: number
  productId: string
  repositoryId: string
  shopId: string
  userId: string
}

/** Purchases of stock by franchise stores. */
export const purchasingApi = {
  selectFactoryList: post<ListPage<Supplier>, Paging & { shopName?: string }>(
    '/api/Center/selectFactoryList',
  ),
  /** `type` is the `offered` number in `goodsKinds`. */
  pageStoreGoods: post<ListPage<PurchaseGoods>, Paging & { type: number; productName?: string }>(
    '/api/store/goods/pageStoreGoods',
    json,
  ),
  /** The goods of one supplier. `id` is the supplier's shop id, `productType` the `offered` number in `goodsKinds`. */
  selectFactoryGoodsList: post<
    ListPage<PurchaseGoods>,
    Paging & { id: string; productName: string; productType: number }
  >('/api/common/Center/selectFactoryGoodsList'),
  detailByVorProductId: post<PurchaseGoods, { id: string; productType: 0 }>(
    '/api/mobile/vor-product/detailByVorProductId',
    json,
  ),
  /** `id` is the supplier's shop id. */
  enterpriseByShopId: post<EnterpriseProfile, { id: string }>(
    '/api/mobile/business-application/detailByShopId',
    json,
  ),

  listPurchaseCart: post<{ shopInfoList?: PurchaseCartShop[] } | null, CartOf>(
    '/api/mobile/purchase-goods-cart/list',
    json,
  ),
  getPurchaseGoodsCartCount: post<number, CartOf>('/api/mobile/purchase-goods-cart/getCount', json),
  /** Retrying with the same key adds the goods only once. */
  addPurchaseGoodsCart:
    ({ httplive }: Services) =>
    (line: PurchaseCartChange & { productType: number }, idempotencyKey: string) =>
      httplive.post<null>('/api/mobile/purchase-goods-cart/add', { ...line }, { ...json, idempotencyKey }),
  updatePurchaseGoodsCart: post<null, PurchaseCartChange>('/api/mobile/purchase-goods-cart/update', json),
  removePurchaseGoodsCart: post<null, { userId: string; repositoryIds: string[] }>(
    '/api/mobile/purchase-goods-cart/remove',
    json,
  ),
}
