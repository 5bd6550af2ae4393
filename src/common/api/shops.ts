import type { Query } from '@/kit'
import type { Encrypted } from '../cipher'
import type { ListPage, Paging } from '../reply'
import { json, mall, mall2, post } from './endpoint'
import type { GoodsSorting, Yuan } from './goods'
import { openPaths } from './openPaths'

/** A shop as shown to shoppers. For a merchant's own shop, see `myShop.ts`. */
export interface ShopFront {
  id: string
  logoUrl: string
  name: string
  address: string
  phone: string
}

/** A shop in search results. */
export interface ShopCard {
  id: string
  name: string
  address: string
  avatar: string
}

/** A shop's licences, sent encrypted. Fields with several picture URLs join them by commas. */
export interface ShopQualification {
  logoUrl: string
  companyName: string
  shopName: string
  realName: string
  businessImageUrl: string
  foodBusinessLicenseUrl: string
  foodProductionLicenseUrl: string
  productReportUrl: string
  otherQualification: string
}

/** A video of goods or of a shop. Shop videos have empty goods fields. */
export interface GoodsVideoItem {
  id?: string
  aiVideoUrl: string
  videoImg: string
  productId: string
  productName: string
  productPrice: Yuan
  /** 1 for goods paid with vouchers. */
  productType?: number | null
  /** Stock. */
  productCount: number | ''
  videoType: 'goods' | 'shop'
  /** The query parameters of the goods page that showed the video, such as the salesperson's id. */
  terms?: Query
}

export interface ShopVideos {
  shopProductVideoVos: Omit<GoodsVideoItem, 'videoType'>[]
  /** The shop's own video. */
  videoUrl: string
}

/** Returns all videos of a shop in playback order, its own first. */
export function shopVideos(videos: ShopVideos | null | undefined) {
  const noGoods = {
    videoImg: '',
    productId: '',
    productName: '',
    productPrice: '',
    productCount: '',
  } as const
  const shopVideo: GoodsVideoItem[] = videos?.videoUrl
    ? [{ ...noGoods, aiVideoUrl: videos.videoUrl, videoType: 'shop' }]
    : []
  const goodsVideos = videos?.shopProductVideoVos ?? []
  return [...shopVideo, ...goodsVideos.map((video): GoodsVideoItem => ({ ...video, videoType: 'goods' }))]
}

/** Goods of the voucher mall. */
export interface PointGood {
  id: string
  image_url: string
  name: string
  salesModeId: number | null
  /** 1 goods for pick-up vouchers, 0 green sale. */
  productType: number
  sales_volume: number
  price: Yuan
}

type Collected = { userId: string; shopId: string }

export const shopsApi = {
  /** Returns an array with one shop. */
  queryShop: mall<ShopFront[], { shopId: string }>(openPaths.shops.queryShop, { withAuth: false }),
  queryShopQualification: mall<Encrypted<ShopQualification> | null, { shopId: string }>(
    '/api/shop/queryShopQualification',
  ),
  listShopVideos: post<ShopVideos | null, { id: string }>('/api/common/mobile/product/shop-video-list', json),
  searchShops: mall2<
    { list: ShopCard[]; hasNextPage: boolean },
    Paging & { userId: string; shopName: string; shopTypeId: 9 }
  >(openPaths.shops.searchShops),

  /** Succeeds when the user has collected the shop. */
  isShopCollected: mall2<null, Collected>(openPaths.shops.isShopCollected),
  collectShop: mall<null, Collected>(openPaths.shops.collectShop),
  cancelShopCollect: mall<null, { userId: string; shopIds: string }>(openPaths.shops.cancelShopCollect),

  /** The shop behind the voucher mall. `pageIntegralGoods` lists its goods. */
  queryPointsMall: post<ShopFront | null, object>('/api/queryPointsMall'),
  pageIntegralGoods: post<ListPage<PointGood>, Paging & GoodsSorting & { id: string; productType: 0 | 1 }>(
    '/api/center/pageIntegralGoods',
    json,
  ),
}
