import type { ListPage, Paging } from '../reply'
import { agent, agentPing, json, post } from './endpoint'
import type { Yuan } from './goods'
import { counted } from './members'

/** What a store has taken in pick-up vouchers in a year, a month or on a day. */
export interface VoucherSales {
  statisticalTime: string
  gwqTotalAmount: Yuan
  /** What the store gets for it. */
  totalRevenueFranchiseStores: Yuan
  /** In percent, since the time before. */
  turnoverRateRise: number
}

/** What a store has sold in a cycle of the agent programme, in all or through one team leader. */
export interface PromotionSales {
  /** Two days, joined by one letter. */
  cycleTime: string
  tradeMoney: Yuan
  eqPreTradeMoney: number
  realName?: string
  phone?: string
}

type OfBusiness = Paging & { businessUserId: string; app?: 'BUSINESS' }
const promotion = (path: string, server = agent) => counted<PromotionSales, object, OfBusiness>(path, server)

/** How a franchise store's business goes. */
export const salesApi = {
  appIncomeList: post<
    ListPage<VoucherSales> | null,
    {
      /** 1 by day, 2 by month, 3 by year. */
      statisticalType?: 1 | 2 | 3
      /** "2026" by year, else "2026.05.20 00:00:00". */
      statisticalBeginTime?: string
      statisticalEndTime?: string
      shopId?: string
    }
  >('/api/appAchievement/appIncomeList', json),

  /** Of goods for vouchers, and of promoted goods. */
  queryBuPromotionAch: promotion('/dornik-agent/business/queryBuPromotionAch'),
  queryBuPromotionAchPing: promotion('/wexa-agent/business/queryBuPromotionAch', agentPing),
  queryBuTeamPromotionAch: promotion('/dornik-agent/business/queryBuTeamPromotionAch'),
  queryBuTeamPromotionAchPing: promotion('/wexa-agent/business/queryBuTeamPromotionAch', agentPing),
}
