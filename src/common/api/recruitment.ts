import type { ListPage, PagingByNo } from '../reply'
import { json, post } from './endpoint'

export interface FranchiseTopic {
  /** HTML below and above the goods. */
  franchiseContent: string
  promotionContent: string
  /** 1 shows the list of applicants. */
  franchiseFlag: number
  advertisingImg: string
  /** Title and picture of the share card. */
  name: string
  shareImg: string
}

export interface FranchiseTopicProduct {
  productId: string
  imageUrl: string
  productName: string
  realSales: number
  price: number | string
}

export interface AttractInvestEntry {
  id: string
  userName: string
  phone: string
  province: string
  city: string
  area: string
}

export interface AttractInvestApplication {
  userName: string
  phone: string
  province: string
  city: string
  area: string
  areaId?: string
  /** 1 company owner, 2 self-employed, 3 employee, 4 other. */
  occupationType: 1 | 2 | 3 | 4
  nameInfo: string
  address: string
  description: string
  /** The text of the button that opened the form. */
  type?: string
}

/** Pages that recruit new franchise stores. */
export const recruitmentApi = {
  getFranchiseTopicDetails: post<FranchiseTopic | null>('/api/common/mobile/franchise-topic/details', json),
  listFranchiseTopicProducts: post<FranchiseTopicProduct[] | null, PagingByNo>(
    '/api/common/mobile/franchise-topic/products',
    json,
  ),
  pageAttractInvest: post<ListPage<AttractInvestEntry>, PagingByNo>(
    '/api/common/mobile/attract-invest/page',
    json,
  ),
  applyAttractInvest: post<null, AttractInvestApplication>('/api/mobile/attract-invest/apply', json),
}
