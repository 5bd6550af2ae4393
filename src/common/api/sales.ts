import type { ListPage, Paging } from '../reply'
import { agent, agentPing, json, post } from './endpoint'
import type { Yuan } from './goods'
import { listWithTotal } from './members'

/** A store's sales for pick-up vouchers in a year, month or day. */
export interface VoucherSales {
  statisticalTime: string
  gwqTotalAmount: Yuan
  /** The store's revenue from these sales. */
  totalRevenueFranchiseStores: Yuan
  /** Change from the previous period, in percent. */
  turnoverRateRise?: number
}

/** A store's sales in one cycle of the agent programme, in total or by team leader. */
export interface PromotionSales {
  /** Two dates, joined by a single character. */
  cycleTime: string
  tradeMoney: Yuan
  eqPreTradeMoney?: number
  realName?: string
  phone?: string
}

type OfBusiness = Paging & { businessUserId: string; app?: 'BUSINESS' }
const promotionSales = (path: string, server = agent) =>
  listWithTotal<PromotionSales, object, OfBusiness>(path, server)

/** Sales figures of a franchise store. */
export const salesApi = {
  appIncomeList: post<
    ListPage<VoucherSales> | null,
    {
      /** 1 by day, 2 by month, 3 by year. */
      statisticalType?: 1 | 2 | 3
      /** "2026" by year, otherwise "2026.05.20 00:00:00". */
      statisticalBeginTime?: string
      statisticalEndTime?: string
      shopId?: string
    }
  >('/api/appAchievement/appIncomeList', json),

  /** Sales of voucher goods, and of promoted goods (`…Ping`). */
  queryBuPromotionAch: promotionSales('/dornik-agent/business/queryBuPromotionAch'),
  queryBuPromotionAchPing: promotionSales('/wexa-agent/business/queryBuPromotionAch', agentPing),
  queryBuTeamPromotionAch: promotionSales('/dornik-agent/business/queryBuTeamPromotionAch'),
  queryBuTeamPromotionAchPing: promotionSales('/wexa-agent/business/queryBuTeamPromotionAch', agentPing),
}
