import type { ListPage, Paging } from '../reply'
import type { Services } from '../services'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/** Somebody who sells to franchise stores. */
export interface Supplier {
  /** Of his shop. */
  id: string
  name: string
  address: string
  logoUrl: string
}

/** What a supplier tells of himself. The addresses of several pictures are joined by ",". */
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

/** A specification that franchise stores can buy, with the two names that some of its fields go by. */
export interface PurchaseSkuRecord {
  id: string
  productDetailGroupName?: string
  product_detail_group_name?: string
  /** What the store pays. */
  costPrice?: Yuan
  cost_price?: Yuan
  /** What its customers pay, in money or vouchers. */
  price?: Yuan
  /** What it costs elsewhere. */
  personalPrice?: Yuan
  count: number
  /** 0 when its sale has been stopped. */
  canBuy?: 0 | 1
  can_buy?: 0 | 1
  buyMinQuantity?: number
  product_image_url?: string
}

/** Goods that franchise stores can buy. Some servers write its fields one way, some the other. */
export interface PurchaseGoods {
  id: string
  name: string
  imageUrl?: string
  image_url?: string
  /** 1 for pick-up vouchers, 3 sold quickly. */
  productType?: number
  /** As in a goods record's `delivery_type`. */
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
  /** The specification, by which the line is changed and removed. */
  repositoryId: string
  repositoryName: string
  repositoryPrice: Yuan
  /** What the supplier has of it. */
  repositoryCount: number
  cartCount: number
  /** 1 can be bought, 2 expired, 3 off the shelf, 4 no longer sold, 5 sold out, 6 not as many left. */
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

/** Which kind's cart: its `cart` number in `goodsKinds`. */
interface CartOf {
  /** The user. */
  id: string
  productType: number
}

interface CartChange {
  count: number
  productId: string
  repositoryId: string
  shopId: string
  userId: string
}

/** A franchise store buys its stock here. */
export const purchasingApi = {
  selectFactoryList: post<ListPage<Supplier>, Paging & { shopName?: string }>(
    '/api/Center/selectFactoryList',
  ),
  /** `type` is the `offered` number of `goodsKinds`. */
  pageStoreGoods: post<ListPage<PurchaseGoods>, Paging & { type: number; productName?: string }>(
    '/api/store/goods/pageStoreGoods',
    json,
  ),
  /** The goods of one supplier: `id` is his shop's, `productType` the `offered` number. */
  selectFactoryGoodsList: post<
    ListPage<PurchaseGoods>,
    Paging & { id: string; productName: string; productType: number }
  >('/api/common/Center/selectFactoryGoodsList'),
  detailByVorProductId: post<PurchaseGoods, { id: string; productType: 0 }>(
    '/api/mobile/vor-product/detailByVorProductId',
    json,
  ),
  /** By the id of the supplier's shop. */
  enterpriseByShopId: post<EnterpriseProfile, { id: string }>(
    '/api/mobile/business-application/detailByShopId',
    json,
  ),

  listPurchaseCart: post<{ shopInfoList?: PurchaseCartShop[] }, CartOf>(
    '/api/mobile/purchase-goods-cart/list',
    json,
  ),
  getPurchaseGoodsCartCount: post<number, CartOf>('/api/mobile/purchase-goods-cart/getCount', json),
  /** Sent again with the same key, it adds nothing more. */
  addPurchaseGoodsCart:
    ({ httplive }: Services) =>
    (line: CartChange & { productType: number }, idempotencyKey: string) =>
      httplive.post<null>('/api/mobile/purchase-goods-cart/add', { ...line }, { ...json, idempotencyKey }),
  updatePurchaseGoodsCart: post<null, CartChange>('/api/mobile/purchase-goods-cart/update', json),
  removePurchaseGoodsCart: post<null, { userId: string; repositoryIds: string[] }>(
    '/api/mobile/purchase-goods-cart/remove',
    json,
  ),
}
