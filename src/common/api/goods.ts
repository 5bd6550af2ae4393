import type { GoodsCardItem } from '../goods/goodsCard'
import type { ListPage, Paging, PagingByNo } from '../reply'
import { json, mall, mall2, post, quiet } from './endpoint'
import { openPaths } from './openPaths'

/** An amount of money as servers send it. Calculate with `decimalMath` only. */
export type Yuan = number | string

export interface GoodsMedia {
  id: string
  imageUrl: string
  mediaTypeEnum: 'IMAGE' | 'VIDEO'
}

export interface GoodsShop {
  id?: string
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

/** The details of goods. Those of a flash sale replace some fields with their own. */
export interface GoodsRecord {
  /** The goods' id, or the id of their entry in a flash sale. */
  id: string
  /** Missing for flash sales, which use `productName`. */
  name?: string
  productImages: GoodsMedia[]
  /** Further pictures, joined by commas. */
  productImg: string
  image_url: string
  /** May be missing. The specifications contain the shop's id too. */
  shop?: GoodsShop
  /** Some responses have the shop's id here, and none in `shop`. */
  shop_id?: string
  customer_service_phone: string
  /** "1" pick-up, "2" parcel, "3" same-city courier, joined by commas. */
  delivery_type: string
  /** 1 when the user has collected the goods. */
  collection: 0 | 1
  /** 0 off the shelf. */
  sold_out: 0 | 1
  /** 0 when the sale has not started. */
  can_buy?: 0 | 1
  mapComments: GoodsComment[]
  /** The number of all comments. */
  comment_num?: number
  /** Units sold. The response about the stock may have it, too. */
  sales_volume?: number
  /** The description, as HTML. */
  detail: string
  /** 0 ordinary, 1 paid with pick-up vouchers, 2 flash sale, 3 direct sale. */
  productType: number
  /** The id used to collect the goods. */
  product: string

  /** Flash sales only: the stock left, and both prices in fen. */
  seckillQuantity?: number
  seckillPrice?: number
  retailPrice?: number
  /** The specification on sale. */
  productId?: string
  productName?: string
  productDetailGroupName?: string
  /** Start and end of the sale: "2026-05-20 12:00:00". */
  startTimePeriod?: string
  countDown?: string
}

/** A specification of goods (SKU), as used in carts and orders. */
export interface SkuRecord {
  id: string
  /** Stock. */
  count?: number
  price: Yuan
  /** The franchise stores' price. Not sent to other users. */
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
  /** Missing for flash sales and offers with a single specification. */
  repository?: SkuRecord[]
  collection: 0 | 1
  /** Purchase limit per user. 0 means no limit. */
  limit: number
  /** Units sold, for voucher goods. */
  sales_volume: number
  /** Units sold and paid, for all other goods. */
  realSales: number
  salesSwitch: 0 | 1
  videoImg: string
  aiVideoUrl: string
}

export interface RecommendedGoods {
  productId: string
  image: string
  /** The category's name. */
  typeName: string
  productName: string
  price: Yuan
  /** Number of buyers. */
  viewCount: number
}

export interface GoodsSorting {
  type: 'all' | 'sales_volume' | 'price'
  desc: 'asc' | 'desc'
}

type ShopGoodsQuery = GoodsSorting & { id: string; productName?: string }

/** Goods with their specifications, as ordered in live rooms. */
export interface ProductDetails {
  productName: string
  productImage: string
  /** 1 pick-up at the shop, 2 parcel, 3 courier within the city; several are joined by commas. */
  deliveryType: string
  /** May be missing. */
  shopId?: string
  shopName: string
  shopAddress: string
  /** `count` is the stock. */
  productRepositoryList: { repositoryId: string; repositoryName: string; price: Yuan; count?: number }[]
}

export const goodsApi = {
  queryGoodsDetailedTwos: post<GoodsRecord | null, { goods_id: string; isSharedGoods: number | string }>(
    '/api/common/product/queryGoodsDetailedTwos',
  ),
  /** Stock and price of each specification. */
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
  /** Goods as they are ordered in live rooms. */
  getProductDetails: post<ProductDetails | null, { id: string }>('/api/newProduct/getProductDetails', json),
  /** Goods recommended on the page of `productId`. */
  listRecommendProduct: post<RecommendedGoods[] | null, PagingByNo & { productId: string }>(
    '/api/newProduct/listRecommendProduct',
    json,
  ),

  /** Search by name. */
  queryGoodsName: post<ListPage<GoodsCardItem>, Paging & { goodsName: string }>(
    '/api/index/product/queryGoodsName',
  ),
  /** Search suggestions while the user types. Failures are not shown. */
  suggestGoods: post<{ list: GoodsCardItem[] }, Paging & { goodsName: string }>(
    '/api/index/product/queryGoodsName',
    quiet,
  ),
  /** Goods of a shop, optionally filtered by name. */
  queryShopGoods: post<ListPage<GoodsCardItem>, Paging & ShopGoodsQuery>('/api/common/center/queryShopGoods'),
  suggestShopGoods: post<{ list: GoodsCardItem[] }, Paging & ShopGoodsQuery>(
    '/api/common/center/queryShopGoods',
    quiet,
  ),
  /** Goods of a category. */
  queryGoodsType: mall2<ListPage<GoodsCardItem>, Paging & GoodsSorting & { id: string }>(
    '/api/common/productType/queryGoodsType',
  ),
  /** Records a search: 2 for goods, 3 for shops. */
  addSearchRecord: mall<null, { field: string; source: 2 | 3; userId: string | 0 }>(
    openPaths.goods.addSearchRecord,
    quiet,
  ),
  /** Counts a tap on goods of the home tab. */
  countClick: mall<null, { productId: string }>(openPaths.goods.countClick, quiet),

  /** Returns the query that a share key stands for. */
  getProductShareParams: post<string, { shareIdentity: string }>(
    '/api/common/mobile/product/get-share-params',
    json,
  ),
  /** Reports that a salesperson's shared link was opened. */
  sellShare: post<null, { salesmanId: string; shareIdentity: string; productId: string }>(
    '/api/sell/share',
    json,
  ),
}
