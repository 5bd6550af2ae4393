import type { ListPage, PagingByNo } from '../reply'
import { json, mall2, post, postOnce } from './endpoint'
import type { Yuan } from './goods'

/**
 * What a shop has earned: in the mall, at its counter, by vouchers. All amounts are in yuan.
 */
export type WalletType = 'ORDINARY' | 'GENET' | 'SCORECARD'

export interface WalletBalance {
  availableBalance?: Yuan
  /** Still kept by the mall. */
  vorBalance?: Yuan
  /** On its way to the bank. */
  extractBalance?: Yuan
}

/** What came in or went out, or was to go out. */
export interface WalletRecord {
  id: string
  /** Of a sale or refund: the order, with the number that people read. */
  orderId?: string
  oderId?: string
  platformName?: string
  /** 1 an order's money, 6 spent on one, 7 taken back, 8 quick sale, 10 refunded, 11 moved between accounts. */
  types?: number
  /** 5 for green-sale goods. */
  walletType?: number
  createTime: string
  /** In lists of withdrawals. */
  balance?: Yuan
  totalAmount?: Yuan
  commission?: Yuan
  payStatus?: number
  withdrawRemark?: string
  /** In logs; without it, the change of the balance tells. */
  serialBalance?: Yuan
  beforeChangeBalance?: Yuan
  afterChangeBalance?: Yuan
}

/** One of the wallets from which a shop takes its money; the general one has no name. */
export interface TransferWallet {
  id: string
  platformName?: string
  availableBalance: Yuan
  walletTotalNumber?: Yuan
}

/** What a franchise store can buy for: in general, and of one supplier each. */
export interface PlatformBalance {
  platformName?: string
  availableBalance: Yuan
}
export interface PaymentWallet {
  totalAmount?: Yuan
  shopWalletList?: PlatformBalance[]
}

/** From the service account to the bank. */
export interface AccountTransfer {
  id: string
  balance?: Yuan
  create_time: string
  afterChangeBalance?: Yuan
}

type Records = ListPage<WalletRecord>

type PointDates = { startDate: string; endDate: string }

export const walletApi = {
  queryWallet: post<WalletBalance, { type: WalletType }>('/api/vrelOrder/shop/wallet/balance', json),
  /** What was asked for, or with `status` 1 what has left the wallet. */
  listWithdrawals: post<
    Records,
    PagingByNo & { type: WalletType } & (
        | { applyStateDate: string; applyEndDate: string }
        | { status: 1; toTheAccountStateDate: string; toTheAccountEndDate: string }
      )
  >('/api/vrelOrder/pageShopWithdrawParam', json),
  listWalletLog: post<
    Records,
    PagingByNo & { walletType: WalletType; type: 1; stateDate: string; endDate: string }
  >('/api/vrelOrder/pageShopWalletLogParam', json),
  withdraw: postOnce<null, { money: number; type: WalletType }>('/api/vrelOrder/shopWalletWithdrawal', json),
  listWallets: post<TransferWallet[]>('/api/vrelOrder/shop/wallets', json),
  withdrawFrom: postOnce<null, { money: number; walletId: string }>(
    '/api/vrelOrder/shop/wallet/withdraw',
    json,
  ),

  queryPointWallet: post<WalletBalance>('/api/mobile/point-wallet/get', json),
  listPointWithdrawals: post<WalletRecord[], PagingByNo & { applyStartDate: string; applyEndDate: string }>(
    '/api/mobile/point-wallet-withdrawal/page',
    json,
  ),
  /** Points that came in (`type` 1) or went out (2). */
  pagePointWalletLog: post<WalletRecord[], PagingByNo & { type: 1 | 2 } & PointDates>(
    '/api/mobile/point-wallet-log/page',
    json,
  ),
  listPointWallets: post<TransferWallet[]>('/api/mobile/platform/point-wallet/list', json),
  withdrawPoints: postOnce<null, { money: number; id: string }>('/api/mobile/point-wallet/withdrawal', json),

  queryPaymentWallet: post<PaymentWallet>('/api/mobile/payment-wallet/get', json),
  pagePaymentLog: post<WalletRecord[], PagingByNo & { type: number } & PointDates>(
    '/api/mobile/payment-wallet-log/page',
    json,
  ),

  queryServiceAccount: mall2<WalletBalance>('/api/vrelOrder/queryShopTXMoney'),
  listAccountTransfers: mall2<
    ListPage<AccountTransfer>,
    { pageNum: number; pageSize: number; type: 2; days: 30 | ''; beginDate: string; endDate: string }
  >('/api/vrelOrder/queryShopOrderListCopy'),
  transferOut: postOnce<null, { money: number }>('/api/vrelOrder/updateShopTXMoney'),
}
