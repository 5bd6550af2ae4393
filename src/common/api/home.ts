import type { ListPage } from '../reply'
import type { GoodsCardItem } from '../goods/goodsCard'
import { json, mall, mall2, post, quiet } from './endpoint'
import { openPaths } from './openPaths'

/**
 * What a link opens: 120 a page of the app, 121 a rich text, 122 a shop, 123 a category, 124 goods, 125 a mini program,
 * 126 a URL, 127 a list of goods.
 */
export type LinkAction = 120 | 121 | 122 | 123 | 124 | 125 | 126 | 127

/** A link of the decoration areas or the pop-up ad. */
export interface LinkItem {
  id: string
  image: string
  /** The picture's alternative text, if the mall's staff has entered one. */
  title?: string
  type: LinkAction
  typeContent: string
  skip: string
  /** HTML, for type 121. */
  description: string
}

/** A link of the banners or the navigation grid, with other field names. */
export interface HomeLink {
  id: string
  image_url: string
  title: string
  action_type: LinkAction
  type_content: string
  skip: string
  description: string
  /** The mini program's id. */
  url: string
  /** Navigation grid only: the goods group behind the entry, and 1 when the group's page lists the entry too. */
  cmd_parameter: string
  cmd_android: 0 | 1
}

export interface DecorationArea {
  id: string
  /** "box1" to "box8". */
  pattern: string
  areaContentVos: LinkItem[]
}

export interface PopupAd extends Omit<LinkItem, 'image'> {
  img: string
  /** When the ad is shown: "2026-05-20 12:00:00". */
  startTime: string
  endTime: string
}

/** The running flash sale on the home tab. Date-times are in local time: "2026-05-20 12:00:00". */
export interface FlashSale {
  id: string
  /** 0 for a sale without time frames. */
  type: number
  countDown: string
  activityProductInfoList: FlashGoods[]
}

export interface FlashGoods {
  id: string
  productImg: string
  /** Missing on some servers, where the picture shows the name. */
  productName?: string
  /** Prices are in fen. */
  seckillPrice: number
  retailPrice: number
  startTimePeriod: string
  endTimePeriod: string
  timeFrameId: string
}

/** A company of the promotion market. */
export interface Company {
  id: string
  shopId: string
  logoUrl: string
  name: string
  contactPhone: string
}

export const homeApi = {
  /** Links managed by the mall's staff. Type 7 returns the banners of the home tab. */
  listLinks: mall2<HomeLink[], { type: number }>(openPaths.content.listLinks),
  listNavigation: mall2<HomeLink[], { type: '68'; count: '20' }>(openPaths.content.listNavigation),
  listRecommendedGoods: mall2<
    ListPage<GoodsCardItem>,
    { cityName: string; pageNum: string; pageSize: '12'; salesMode: '7' }
  >('/api/common/product/chtarrowYMGoods'),
  listCompanies: mall<Company[]>('/api/common/manufacturer/listHomePageManufacturer'),

  // The next three return their code as a string: "200".
  getFlashSale: post<FlashSale | null>('/api/common/activity/list', json),
  listDecorationAreas: post<DecorationArea[] | null>('/api/common/home/page/query/theme-area', json),
  getPopupAd: post<PopupAd | null>('/api/common/home/page/ad/popup', { ...json, ...quiet }),
}
