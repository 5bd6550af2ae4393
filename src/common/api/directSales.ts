import type { ListPage, PagingByNo } from '../reply'
import { json, mallOnce, post } from './endpoint'
import type { Yuan } from './goods'
import type { PlacedOrder } from './ordering'

/** In the list of the mall's zone. */
export interface ZoneGoods {
  productId: string
  productName: string
  productImgList: { imageId: string; productImageUrl: string }[]
  productMinPrice: Yuan
  productSalesVolume: number
  /** How many are left. */
  productTotalCount: number
  /** What a salesperson earns of the price, in percent. */
  salesman: number
}

/** Goods that their maker sells directly, through salespeople's shares or in their zone. */
export interface SharedGoods {
  productId: string
  productImgUrl: string
  productName: string
  productPrice: Yuan
  productSalesVolume: number
  /** How many are left. */
  productTotalCount: number
}

export interface DirectSpecification {
  /** By which it is ordered. */
  repositoryId: string
  repositoryName: string
  productId: string
  price: Yuan
  count: number
  /** Who orders fewer fetches them. */
  buyMinQuantity: number
  postage: Yuan
}

export interface DirectGoods {
  productId: string
  productName: string
  productImageList: { imageId: string; productImageUrl: string }[]
  productMinPrice: Yuan
  productTotalCount: number
  productSalesVolume: number
  /** HTML. */
  productDetail: string
  productRepositoryList: DirectSpecification[]
  shopId: string
  shopName: string
  shopAddress: string
  shopLogo: string
  shopPhone: string
  /** Sold by the store that serves who has no salesperson. */
  isDefaultFranchise: boolean
}

/** In the list of its shop. */
export interface DirectShopGoods {
  id: string
  productId: string
  productName: string
  productImageUrl: string
  productPrice: Yuan
  productSalesVolume: number
}

/** Goods that the user may promote. */
export interface PromotedGoods {
  productId: string
  imageUrl: string
  productName: string
  productTotalCount: number
  productSalesVolume: number
  /** How often he has shared them. */
  productShareCount: number
  maxPrice: Yuan
  salesman: number
}

/** The page that a poster's code opens, without a leading slash, and its query. */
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

export interface DirectOrderRequest {
  /** Empty when the buyer fetches the goods. */
  addressId: string
  addresseeRole: 1
  /** 1 bought in the zone, 2 through a salesperson. */
  channel: 1 | 2
  /** 0 they are sent, 1 the buyer fetches them. */
  distributionMode: 0 | 1
  orderSource: 2
  paymentChannel: number
  products: [{ quantity: number; repositoryId: string }]
  remark: string
  salesmanId?: string
  /** Where the mall's own goods are fetched, and by whom. */
  addresseeDetailedAddress?: string
  addresseeName?: string
  addresseePhone?: string
  /** What the buyer has seen is to be paid: the order is refused if it costs more. */
  shownAmount: Yuan
}

type Sharing = { shareType: 1 } | { shareType: 2; productId: string }

interface ShopGoodsQuery extends PagingByNo {
  shopId: string
  /** 1 rising, 2 falling. */
  shortType: 1 | 2
  /** 1 by sales, 2 by price. */
  shortField: 1 | 2
  productName?: string
}

export const directSalesApi = {
  /** The goods of the zone, all or those of a name; bare rows. */
  pageZoneGoods: post<ZoneGoods[] | null, PagingByNo & { productName?: string }>(
    '/api/common/mobile/vor-product/v3/direct-sales/page',
    json,
  ),
  createDirectOrder: mallOnce<PlacedOrder, DirectOrderRequest>('/api/mobile/order/quick-sale/pre', json),

  listPromotedGoods: post<ListPage<PromotedGoods> | null, PagingByNo>(
    '/api/mobile/purchase-product/sales-person/list',
    json,
  ),
  /** Pictures of posters with a code. */
  shareZonePoster: post<string | null, PosterCode>(
    '/api/mobile/vor-product/generate-share-zone-poster',
    json,
  ),
  shareGoodsPoster: post<string | null, GoodsPoster>(
    '/api/mobile/vor-product/generate-share-product-poster',
    json,
  ),
  /** A key that stands for a query, for links. */
  generateShareParams: post<string | null, { params: string }>(
    '/api/mobile/product/generate-share-params',
    json,
  ),
  /** What can be shared; with type 2 behind the goods that have been. */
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
