import type { GoodsCardItem } from '../goods/goodsCard'
import type { ListPage, Paging, PagingByNo } from '../reply'
import { json, mall, mall2, post } from './endpoint'

/** An amount of money as the servers send it. Compute with `decimalMath` only. */
export type Yuan = number | string

export interface GoodsMedia {
  id: string
  imageUrl: string
  mediaTypeEnum: 'IMAGE' | 'VIDEO'
}

export interface GoodsShop {
  id: string
  name: string
  address: string
  phone: string
  logoUrl: string
}

export interface GoodsComment {
  id: string
  avatar: string
  nick_name: string
  /** Stars, 1 to 5. */
  status: number
  content: string
  imgList: { image_url: string }[]
  create_time: string
}

/** Goods as their own page shows them. Those of a flash sale come with its fields in place of some others. */
export interface GoodsRecord {
  /** Of the goods, or of their entry in a flash sale. */
  id: string
  /** Goods of a flash sale have a `productName`. */
  name?: string
  productImages: GoodsMedia[]
  /** Further pictures, joined by commas. */
  productImg: string
  image_url: string
  /** The server can leave it out: the specifications name the shop's id too. */
  shop?: GoodsShop
  customer_service_phone: string
  /** "1" pick-up at the shop, "2" parcel, "3" courier in the same city, joined by commas. */
  delivery_type: string
  /** 1 when the user has collected them. */
  collection: 0 | 1
  /** 0 when they are off the shelf. */
  sold_out: 0 | 1
  /** 0 when their sale has not begun. */
  can_buy?: 0 | 1
  mapComments: GoodsComment[]
  /** The description, as HTML. */
  detail: string
  /** 0 ordinary, 1 for pick-up vouchers, 2 in a flash sale, 3 sold directly. */
  productType: number
  /** The id to collect them by. */
  product: string

  /** Of a flash sale: what is left, and both prices in fen. */
  seckillQuantity?: number
  seckillPrice?: number
  retailPrice?: number
  /** The specification on sale. */
  productId?: string
  productName?: string
  productDetailGroupName?: string
  /** When the sale begins and ends: "2026-05-20 12:00:00". */
  startTimePeriod?: string
  countDown?: string
}

/** A specification of goods: what goes into the cart and into an order. */
export interface SkuRecord {
  id: string
  /** What is left of it. */
  count: number
  price: Yuan
  /** What a franchise store pays; nobody else learns it. */
  cost_price?: Yuan
  can_buy: 0 | 1
  buy_min_quantity: number
  img: string
  product_image_url: string
  product_detail_group_name: string
  shop_id: string
  product_id: string
  product_name: string
}

export interface GoodsStock {
  /** Missing for an offer that is bought as it stands. */
  repository?: SkuRecord[]
  collection: 0 | 1
  /** The most that one person may buy; 0 for no limit. */
  limit: number
  /** Sold, for voucher goods. */
  sales_volume: number
  /** Sold and paid, for all others. */
  realSales: number
  salesSwitch: 0 | 1
  videoImg: string
  aiVideoUrl: string
}

/** How a list is sorted. */
export interface RecommendedGoods {
  productId: string
  image: string
  /** Of its category. */
  typeName: string
  productName: string
  price: Yuan
  /** How many have bought it. */
  viewCount: number
}

export interface GoodsOrder {
  type: 'all' | 'sales_volume' | 'price'
  desc: 'asc' | 'desc'
}

type ShopGoodsQuery = GoodsOrder & { id: string; productName?: string }

export const goodsApi = {
  queryGoodsDetailedTwos: post<GoodsRecord | null, { goods_id: string; isSharedGoods: number | string }>(
    '/api/common/product/queryGoodsDetailedTwos',
  ),
  /** The stock and price of each specification. */
  queryGoodsSalesVolumes: post<GoodsStock | null, { goods_id: string; isSharedGoods: number | string }>(
    '/api/common/product/queryGoodsSalesVolumes',
  ),
  getProductById: post<{ supportPoints: number } | null, { goodsId: string }>(
    '/api/common/product/getById',
    json,
  ),
  /** Goods of a flash sale. */
  getActivityProductById: post<GoodsRecord | null, { goodsId: string; isToday: number | string }>(
    '/api/common/activity/product/getById',
    json,
  ),
  listComments: mall2<ListPage<GoodsComment>, { goodsId: string; page: number; size: number }>(
    '/api/common/product/goods-comments',
  ),
  getProductDetails: post<unknown, { id: string }>('/api/newProduct/getProductDetails', json),
  /** Goods for who looks at these. */
  listRecommendProduct: post<RecommendedGoods[] | null, PagingByNo & { productId: string }>(
    '/api/newProduct/listRecommendProduct',
    json,
  ),

  /** Search by name. */
  queryGoodsName: post<ListPage<GoodsCardItem>, Paging & { goodsName: string }>(
    '/api/index/product/queryGoodsName',
  ),
  /** The same, while somebody still types. */
  suggestGoods: post<{ list: GoodsCardItem[] }, Paging & { goodsName: string }>(
    '/api/index/product/queryGoodsName',
    { quiet: true },
  ),
  /** A page of a shop's goods, all or those of a name. */
  queryShopGoods: post<ListPage<GoodsCardItem>, Paging & ShopGoodsQuery>('/api/common/center/queryShopGoods'),
  suggestShopGoods: post<{ list: GoodsCardItem[] }, Paging & ShopGoodsQuery>(
    '/api/common/center/queryShopGoods',
    { quiet: true },
  ),
  /** A page of the goods of one product type. */
  queryGoodsType: mall2<ListPage<GoodsCardItem>, Paging & GoodsOrder & { id: string }>(
    '/api/common/productType/queryGoodsType',
  ),
  /** Keeps what was searched for: 2 goods, 3 shops. */
  addSearchRecord: mall<null, { field: string; source: 2 | 3; userId: string | 0 }>(
    '/api/common/search/addRecord',
  ),
  /** Counts a tap on goods of the home tab. */
  countClick: mall<null, { productId: string }>('/api/common/product/click'),

  /** The query of the address that a share key stands for. */
  getProductShareParams: post<string, { shareIdentity: string }>(
    '/api/common/mobile/product/get-share-params',
    json,
  ),
  /** Reports that a salesperson's share was opened. */
  sellShare: post<null, { salesmanId: string; shareIdentity: string; productId: string }>(
    '/api/sell/share',
    json,
  ),
}
