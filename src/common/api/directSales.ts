import type { ListPage, PagingByNo } from '../reply'
import { json, mallOnce, post } from './endpoint'
import type { Yuan } from './goods'
import type { CreatedOrder, PriceLimit } from './ordering'

/** Goods in the list of the direct-sales zone. */
export interface ZoneGoods {
  productId: string
  productName: string
  productImgList?: { imageId: string; productImageUrl: string }[]
  productMinPrice: Yuan
  productSalesVolume: number
  /** Stock. */
  productTotalCount: number
  /** The salesperson's commission, in percent of the price. */
  salesman?: number
}

/** Direct-sales goods in shared lists. */
export interface SharedGoods {
  productId: string
  productImgUrl: string
  productName: string
  productPrice: Yuan
  productSalesVolume: number
  /** Stock. */
  productTotalCount: number
}

export interface DirectSpecification {
  /** The id used in orders. */
  repositoryId: string
  repositoryName: string
  productId: string
  price: Yuan
  count?: number
  /** Minimum quantity for delivery. Smaller orders are picked up. */
  buyMinQuantity: number
  postage: Yuan
}

export interface DirectGoods {
  productId: string
  productName: string
  productImageList?: { imageId: string; productImageUrl: string }[]
  productMinPrice: Yuan
  productTotalCount: number
  productSalesVolume: number
  /** HTML. */
  productDetail: string
  productRepositoryList?: DirectSpecification[]
  shopId: string
  shopName: string
  shopAddress: string
  shopLogo: string
  shopPhone: string
  /** Whether the goods are sold by the mall's default store, which serves buyers without a salesperson. */
  isDefaultFranchise: boolean
}

/** Direct-sales goods in the list of their shop. */
export interface DirectShopGoods {
  id: string
  productId: string
  productName: string
  productImageUrl: string
  productPrice: Yuan
  productSalesVolume: number
}

/** Goods the user can promote. */
export interface PromotedGoods {
  productId: string
  imageUrl: string
  productName: string
  productTotalCount: number
  productSalesVolume: number
  /** How often the user has shared them. */
  productShareCount: number
  maxPrice: Yuan
  salesman?: number
}

/** The QR code of a poster. `page` has no leading slash, `scene` is its query. */
interface PosterCode {
  page: string
  width: '160'
  scene: string
  envVersion: 'release'
}
interface GoodsPoster extends PosterCode {
  productImageUrl: string
  productName: string
  productPrice: Yuan
}

export interface DirectOrderRequest extends Required<PriceLimit> {
  /** Empty for pick-up. */
  addressId: string
  addresseeRole: 1
  /** 1 bought in the zone, 2 through a salesperson. */
  channel: 1 | 2
  /** 0 delivery, 1 pick-up. */
  distributionMode: 0 | 1
  orderSource: 2
  paymentChannel: number
  products: [{ quantity: number; repositoryId: string }]
  remark: string
  salesmanId?: string
  /** Pick-up address and recipient, for the mall's own goods. */
  addresseeDetailedAddress?: string
  addresseeName?: string
  addresseePhone?: string
}

type Sharing = { shareType: 1 } | { shareType: 2; productId: string }

interface ShopGoodsQuery extends PagingByNo {
  shopId: string
  /** 1 ascending, 2 descending. */
  shortType: 1 | 2
  /** 1 by sales, 2 by price. */
  shortField: 1 | 2
  productName?: string
}

export const directSalesApi = {
  /** Goods of the zone, optionally filtered by name. Returns a plain array. */
  pageZoneGoods: post<ZoneGoods[] | null, PagingByNo & { productName?: string }>(
    '/api/common/mobile/vor-product/v3/direct-sales/page',
    json,
  ),
  createDirectOrder: mallOnce<CreatedOrder, DirectOrderRequest>('/api/mobile/order/quick-sale/pre', json),

  listPromotedGoods: post<ListPage<PromotedGoods> | null, PagingByNo>(
    '/api/mobile/purchase-product/sales-person/list',
    json,
  ),
  /** Both poster requests return a picture with a QR code. */
  shareZonePoster: post<string | null, PosterCode>(
    '/api/mobile/vor-product/generate-share-zone-poster',
    json,
  ),
  shareGoodsPoster: post<string | null, GoodsPoster>(
    '/api/mobile/vor-product/generate-share-product-poster',
    json,
  ),
  /** Returns a short key for a query, used in links. */
  generateShareParams: post<string | null, { params: string }>(
    '/api/mobile/product/generate-share-params',
    json,
  ),
  /** Goods that can be shared. With `shareType` 2, the shared goods come first. */
  pageDirectSalesShare: post<
    | (Partial<SharedGoods> & {
        pageShareDirectSalesProductRspList?: { list?: SharedGoods[]; isLastPage?: boolean }
      })
    | null,
    PagingByNo & Sharing
  >('/api/mobile/vor-product/v3/direct-sales/pageShare', json),
  getDirectSalesProductDetail: post<DirectGoods | null, { id: string; productType: 3 }>(
    '/api/mobile/vor-product/v3/direct-sales/product-detail',
    json,
  ),
  getDirectSalesShopProducts: post<ListPage<DirectShopGoods> | null, ShopGoodsQuery>(
    '/api/common/mobile/vor-product/v3/direct-sales/shop-product',
    json,
  ),
}
