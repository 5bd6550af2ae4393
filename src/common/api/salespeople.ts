import type { Paging } from '../reply'
import { json, post } from './endpoint'
import type { Yuan } from './goods'

/** A shop's recruitment of salespeople. */
export interface RecruitmentInfo {
  recruitmentId: string
  shopId: string
  shopName: string
  logoUrl: string
  /** HTML. */
  recruitmentContent: string
  /** Number of salespeople the shop already has. */
  salesmanNum: number
}

/** 1 today, 2 this month, 3 last month, 4 between two dates, 5 all. */
export type PerformancePeriod = { type: 1 | 2 | 3 | 5 } | { type: 4; startDate: string; endDate: string }

/** Results of a salesperson's shared links. */
export interface Performance {
  shareCount: number
  orderCount: number
  settleCount: number
  settlePerformance: Yuan
}

/** A salesperson's commission for one order. */
export interface Reward {
  imageUrl: string
  /** The buyer. */
  userName: string
  bonusTime: string
  amount: Yuan
}

export interface RewardWithdrawal {
  status: number
  applyTime: string
  amount: Yuan
}

export const salespeopleApi = {
  getRecruitment: post<RecruitmentInfo | null, { recruitmentId: string }>(
    '/api/salesPerson/recruitment/info',
  ),
  applyAsSalesperson: post<null, { shopId: string; shopName: string }>('/api/salesPerson/apply', json),
  queryPerformance: post<Partial<Performance> | null, PerformancePeriod>('/api/sell/query-performance', json),
  listRewards: post<Reward[] | null, Paging & PerformancePeriod>('/api/sell/query-rewardDetail', json),
  listRewardWithdrawals: post<RewardWithdrawal[] | null, Paging>('/api/sell/query-withdraw-record', json),
}
