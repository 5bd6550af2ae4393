import type { ListPage } from '../reply'
import type { GoodsCardItem } from '../goods/goodsCard'
import { json, mall, mall2, post } from './endpoint'

/**
 * What a tap on a link does: 120 opens a page of the app, 121 a rich text, 122 a shop, 123 a category,
 * 124 goods, 125 a mini program, 126 a web address, 127 a goods list.
 */
export type LinkAction = 120 | 121 | 122 | 123 | 124 | 125 | 126 | 127

/** A link of the decoration areas and the pop-up ad. */
export interface LinkItem {
  id: string
  image: string
  /** What the picture says, where the office has written it down. */
  title?: string
  type: LinkAction
  typeContent: string
  skip: string
  /** HTML, for "121". */
  description: string
}

/** The same as banners and the navigation grid have it. */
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
  /** Of the navigation grid: the goods group behind the entry, and 1 when the group's page shows it too. */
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
  /** When it may show: "2026-05-20 12:00:00". */
  startTime: string
  endTime: string
}

/** The running flash sale, as the home tab shows it. Date-times are local: "2026-05-20 12:00:00". */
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
  /** Some servers leave it to the picture. */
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
  /** Links that the mall's office sets, by kind: 7 are the home tab's banners. */
  listLinks: mall2<HomeLink[], { type: number }>('/api/common/link/list'),
  listNavigation: mall2<HomeLink[], { type: '68'; count: '20' }>('/api/common/link/navigation'),
  listRecommendedGoods: mall2<
    ListPage<GoodsCardItem>,
    { cityName: string; pageNum: string; pageSize: '12'; salesMode: '7' }
  >('/api/common/product/chtarrowYMGoods'),
  listCompanies: mall<Company[]>('/api/common/manufacturer/listHomePageManufacturer'),

  // These three write their code as a text: "200".
  getFlashSale: post<FlashSale | null>('/api/common/activity/list', json),
  listDecorationAreas: post<DecorationArea[] | null>('/api/common/home/page/query/theme-area', json),
  getPopupAd: post<PopupAd | null>('/api/common/home/page/ad/popup', { ...json, quiet: true }),
}
