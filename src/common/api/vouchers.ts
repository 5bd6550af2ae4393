import type { PagingByNo } from '../reply'
import { json, mall2, partner, post } from './endpoint'

/** What is left of the vouchers that one shop has given; the mall's own name none. Amounts are in fen. */
export interface VoucherAccount {
  shopId?: string
  shopName?: string
  availableBalance: number
}

/** Vouchers that were received or spent. */
export interface VoucherEntry {
  orderId: string
  goodName: string
  amount?: number
  /** Stands in for an amount that is 0 or missing. */
  consMoney?: number
  shopName?: string
  createdTime: string
}

/** A page of a list, or the whole list under one of two names. */
export type VoucherList<Row> = {
  page?: { records?: Row[]; total?: number }
  records?: Row[]
  balanceDetailVo?: Row[]
} | null

type Asked<Dates> = PagingByNo & { phone: string } & Dates
type Dates = { beginTime: string; endTime: string }
type ArrivalDates = { arrivalBeginTime: string; arrivalEndTime: string }

const listsOf = (kind: string) => ({
  listAccounts: post<VoucherList<VoucherAccount>, Asked<Dates>>(`/api/voucher/${kind}/balance-detail`, json),
  listReceived: post<VoucherList<VoucherEntry>, Asked<ArrivalDates>>(`/api/voucher/${kind}/received`, json),
  listSpent: post<VoucherList<VoucherEntry>, Asked<Dates>>(`/api/voucher/${kind}/spent`, json),
})

/** The lists of each kind of pick-up vouchers. */
export const voucherLists = { promotion: listsOf('promotion'), lunvar: listsOf('lunvar') }

export interface VoucherDeduction {
  orderId: string
  shopName?: string
  amount: number
}

export const vouchersApi = {
  /** What is left of the pick-up vouchers of both kinds, in fen. */
  queryVoucherBalance: mall2<{
    data?: { pirnAvailableBalance?: number; tobruAvailableBalance?: number }
  } | null>('/api/common/voucher/balance'),
  /** From whose vouchers an order was paid: those of the kind Lunvar (`type` 0) or of promotion (1). */
  queryConsumptionLog: partner<{ rspList?: VoucherDeduction[] } | null, { orderId: string; type: 0 | 1 }>(
    '',
    { service: '/gwqConsumptionLog/1' },
  ),
}
