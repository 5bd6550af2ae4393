import type { PagingByNo } from '../reply'
import { json, mall2, partner, post } from './endpoint'
import { openPaths } from './openPaths'

/** The balance of vouchers issued by one shop. Vouchers issued by the mall name no shop. Amounts are in fen. */
export interface VoucherAccount {
  shopId?: string
  shopName?: string
  availableBalance: number
}

/** A receipt or use of vouchers. */
export interface VoucherEntry {
  orderId: string
  goodName: string
  amount?: number
  /** Used when `amount` is 0 or missing. */
  consMoney?: number
  shopName?: string
  createdTime: string
}

/** A page of a list, or the whole list in one of two fields. */
export type VoucherList<Row> = {
  page?: { records?: Row[]; total?: number }
  records?: Row[]
  balanceDetailVo?: Row[]
} | null

type VoucherQuery<Dates> = PagingByNo & { phone: string } & Dates
type Dates = { beginTime: string; endTime: string }
type ArrivalDates = { arrivalBeginTime: string; arrivalEndTime: string }

const listsOf = (paths: typeof openPaths.vouchers.promotion) => ({
  listAccounts: post<VoucherList<VoucherAccount>, VoucherQuery<Dates>>(paths.listAccounts, json),
  listReceived: post<VoucherList<VoucherEntry>, VoucherQuery<ArrivalDates>>(paths.listReceived, json),
  listSpent: post<VoucherList<VoucherEntry>, VoucherQuery<Dates>>(paths.listSpent, json),
})

/** The lists of each kind of pick-up vouchers. */
export const voucherLists = {
  promotion: listsOf(openPaths.vouchers.promotion),
  lunvar: listsOf(openPaths.vouchers.lunvar),
}

export interface VoucherDeduction {
  orderId: string
  shopName?: string
  amount: number
}

export const vouchersApi = {
  /** Balances of both kinds of pick-up vouchers, in fen. */
  queryVoucherBalance: mall2<{
    data?: { pirnAvailableBalance?: number; tobruAvailableBalance?: number }
  } | null>(openPaths.vouchers.queryVoucherBalance),
  /** The vouchers used for an order, by issuer. `type`: 0 Lunvar vouchers, 1 promotion vouchers. */
  queryConsumptionLog: partner<{ rspList?: VoucherDeduction[] } | null, { orderId: string; type: 0 | 1 }>(
    '',
    { service: '/gwqConsumptionLog/1' },
  ),
}
