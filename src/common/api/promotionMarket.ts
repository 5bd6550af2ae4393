import { market, withoutUserId, promotion } from './endpoint'
import type { Yuan } from './goods'

/** An enterprise in lists. */
export interface Enterprise {
  id: string
  shopName: string
  logoUrl?: string
  /** 1 popular, 2 well known, 3 new. */
  cornerMark?: number
  /** Joined by commas. */
  label?: string
  slogan?: string
  product?: MarketGoods[]
}

export interface EnterpriseCategory {
  id: string
  name: string
  shop?: Enterprise[]
}

/** An enterprise's goods in lists. */
export interface MarketGoods {
  id: string
  shopId: string
  name: string
  imageUrl: string
  videoUrl?: string
  price: Yuan
  packing?: string
  /** Number of views. */
  volume?: number
  /** A tag shown before the name. "无" means none. */
  cornerMark?: string
  /** 2: no longer on sale. */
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
  /** Picture URLs, joined by commas. */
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
  /** For the chat with customer service. */
  omryShopId?: string
  customerService?: string
  accessId?: string
}

export interface EnterpriseContacts {
  contactInfos?: { contactName?: string; contactFunction?: string; contactPhone: string }[]
}

/** Videos that present an enterprise and its goods. */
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
  /** Working days until purchased units can be picked up. */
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
  /** Units the user can still buy today. */
  max_day_num?: number
  /** 2: no longer on sale. */
  is_sale?: number
  /** 0: the user has not signed the enterprise's promoter agreement. */
  is_agreement?: number
  /** 1: the enterprise's daily sales limit has been reached. */
  shopLimit?: number
}

/** Units offered for sale by a user. */
export interface Listing {
  id: string
  /** The seller. */
  user_id: string
  product_id: string
  product_name: string
  image_url: string
  entrust_price: Yuan
  max_day_num?: number
  /** Units left. */
  total_entrust_amount?: number
}

/** The market's trading hours. */
export interface TradeTimes {
  /** The server's time, in ms since 1970. */
  system_time: number | string
  data?: { start_time: string; end_time: string }[]
  /** True when the market is closed regardless of the hours. */
  isweek?: boolean
}

export const promotionMarketApi = {
  listCategories: market<EnterpriseCategory[]>('/api/common/index', withoutUserId),
  /** `type`: 1 finds enterprises, 2 finds goods. */
  searchEnterprises: promotion<Enterprise[], { name: string; type: 1 }>('/api/common/search'),
  searchGoods: promotion<MarketGoods[], { name: string; type: 2 }>('/api/common/search'),
  /** `type` 1: `id` is the id of the enterprise's shop in the mall. */
  queryCompany: market<EnterpriseInfo, { id: string; type: number | string }>(
    '/api/common/companyInfo',
    withoutUserId,
  ),
  listCompanyGoods: promotion<{ product?: MarketGoods[] }, { id: string }>('/api/common/companyGoods'),
  queryCompanyData: market<EnterpriseVideos, { shopId: string }>('/api/znxs/companyData', withoutUserId),
  /** The latest buyers. */
  listBuyers: market<{ accounts: string }[], { shopId: string }>('/api/znxs/companyBuyLog', withoutUserId),
  /** HTML. "**" stands for the enterprise's name. */
  queryCompanyAgreement: promotion<{ content: string } | null>('/api/common/companyAgreement'),
  queryActivityProduct: market<MarketGoodsDetail | null, { productId: string }>(
    '/api/product/queryActivityProduct',
  ),
  /** All listings of the given goods. */
  queryEntrustList: market<{ list: Listing[] }, { product_id: string }>('/api/order/queryEntrustList', {
    userFields: ({ id }) => ({ user_id: id, delegateMode: 2, pageNum: 1, pageSize: 3000 }),
  }),
  /** Whether the market is open. If not, `message` contains the reason. */
  queryIsBuyTime: promotion<boolean>('/api/common/wexaproduct/queryIsBuyTime'),
  queryTradeTime: promotion<TradeTimes | null>('/api/common/wexaproduct/queryTradeTime'),
}
