import { market, withoutUserId, promotion } from './endpoint'
import type { Yuan } from './goods'

/** An enterprise of the promotion market, in lists. */
export interface Enterprise {
  id: string
  shopName: string
  logoUrl?: string
  /** 1 popular, 2 well known, 3 new. */
  cornerMark?: number
  /** Joined by ",". */
  label?: string
  slogan?: string
  product?: MarketGoods[]
}

export interface EnterpriseCategory {
  id: string
  name: string
  shop?: Enterprise[]
}

/** Goods of an enterprise, in lists. */
export interface MarketGoods {
  id: string
  shopId: string
  name: string
  imageUrl: string
  videoUrl?: string
  price: Yuan
  packing?: string
  /** How often they have been looked at. */
  volume?: number
  /** A word before the name; "无" for none. */
  cornerMark?: string
  /** 2: nobody can buy them any more. */
  isSale?: number
}

export interface EnterpriseInfo {
  id: string
  shopName: string
  logoUrl?: string
  label?: string
  promotionalVideo?: string
  promotionalPicture?: string
  description?: string
  /** Addresses of pictures, joined by ",". */
  honor?: string
  cooperativePartner?: string
  enterpriseQualification?: string
  qualifications?: string
  /** `EnterpriseContacts` as JSON. */
  contactInfo?: string
  contactPhone?: string
  contactEmail?: string
  province?: string
  city?: string
  country?: string
  otherAddress?: string
  /** For the chat with its service. */
  omryShopId?: string
  customerService?: string
  accessId?: string
}

export interface EnterpriseContacts {
  contactInfos?: { contactName?: string; contactFunction?: string; contactPhone: string }[]
}

/** The videos in which an enterprise and its goods are presented. */
export interface EnterpriseVideos {
  name?: string
  logoUrl?: string
  videoUrl?: string
  productList?: MarketGoods[]
}

export interface MarketGoodsDetail {
  id: string
  name: string
  price: Yuan
  imageUrl: string
  volume?: number
  /** Working days until bought units can be fetched. */
  cycle_config?: number
  grade?: string
  spec_text?: string
  place?: string
  brand?: string
  packing?: string
  shopId: string
  shop_name: string
  logo_url?: string
  label?: string
  /** HTML. */
  detail?: string
  /** Other goods of the enterprise. */
  productList?: MarketGoods[]
  /** How many more units the user can buy today. */
  max_day_num?: number
  /** 2: nobody can buy them any more. */
  is_sale?: number
  /** 0: the user has not signed the enterprise's promoter agreement. */
  is_agreement?: number
  /** 1: nobody can buy anything of the enterprise any more today. */
  shopLimit?: number
}

/** Units that somebody offers. */
export interface Listing {
  id: string
  /** Who does. */
  user_id: string
  product_id: string
  product_name: string
  image_url: string
  entrust_price: Yuan
  max_day_num?: number
  /** How many units are left. */
  total_entrust_amount?: number
}

/** When people can buy and release. */
export interface TradeTimes {
  /** The server's clock, in ms since 1970. */
  system_time: number | string
  data?: { start_time: string; end_time: string }[]
  /** Closed, whatever the times. */
  isweek?: boolean
}

export const promotionMarketApi = {
  listCategories: market<EnterpriseCategory[]>('/api/common/index', withoutUserId),
  /** 1 finds enterprises, 2 goods. */
  searchEnterprises: promotion<Enterprise[], { name: string; type: 1 }>('/api/common/search'),
  searchGoods: promotion<MarketGoods[], { name: string; type: 2 }>('/api/common/search'),
  /** `type` 1: by the id of its shop in the mall. */
  queryCompany: market<EnterpriseInfo, { id: string; type: number | string }>(
    '/api/common/companyInfo',
    withoutUserId,
  ),
  listCompanyGoods: promotion<{ product?: MarketGoods[] }, { id: string }>('/api/common/companyGoods'),
  queryCompanyData: market<EnterpriseVideos, { shopId: string }>('/api/znxs/companyData'),
  /** Who has bought there last. */
  listBuyers: market<{ accounts: string }[], { shopId: string }>('/api/znxs/companyBuyLog'),
  /** HTML, in which "**" stands for the enterprise. */
  queryCompanyAgreement: promotion<{ content: string }>('/api/common/companyAgreement'),
  queryActivityProduct: market<MarketGoodsDetail, { productId: string }>('/api/product/queryActivityProduct'),
  /** Everything that is offered of some goods. */
  queryEntrustList: market<{ list: Listing[] }, { product_id: string }>('/api/order/queryEntrustList', {
    userFields: ({ id }) => ({ user_id: id, delegateMode: 2, pageNum: 1, pageSize: 3000 }),
  }),
  /** Whether the market is open; the message tells why not. */
  queryIsBuyTime: promotion<boolean>('/api/common/wexaproduct/queryIsBuyTime'),
  queryTradeTime: promotion<TradeTimes | null>('/api/common/wexaproduct/queryTradeTime'),
}
