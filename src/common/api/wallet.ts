import type { ListPage, PagingByNo } from '../reply'
import { json, mall2, post, postOnce } from './endpoint'
import type { Yuan } from './goods'
import { openPaths } from './openPaths'

/** A shop's earnings: from the mall, from its counter, in vouchers. All amounts are in yuan. */
export type WalletType = 'ORDINARY' | 'GENET' | 'SCORECARD'

export interface WalletBalance {
  availableBalance?: Yuan
  /** Still held by the mall. */
  vorBalance?: Yuan
  /** Being transferred to the bank. */
  extractBalance?: Yuan
}

/** A transaction or withdrawal of a wallet. */
export interface WalletRecord {
  id: string
  /** Set on sales and refunds: the order's id, and the order number shown to users. */
  orderId?: string
  oderId?: string
  platformName?: string
  /** 1 order income, 6 order payment, 7 reversal, 8 quick sale, 10 refund, 11 transfer between accounts. */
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
  /** In transaction logs. Without `serialBalance`, the amount is the difference of the other two. */
  serialBalance?: Yuan
  beforeChangeBalance?: Yuan
  afterChangeBalance?: Yuan
}

/** A wallet that the shop can withdraw from. The general one has no name. */
export interface TransferWallet {
  id: string
  platformName?: string
  availableBalance: Yuan
  walletTotalNumber?: Yuan
}

/** A franchise store's purchasing balance: the general one, and one for each supplier. */
export interface PlatformBalance {
  platformName?: string
  availableBalance: Yuan
}
export interface PaymentWallet {
  totalAmount?: Yuan
  shopWalletList?: PlatformBalance[]
}

/** A transfer from the service account to the bank. */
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
  /** Requested withdrawals. `status` 1 returns completed ones. */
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
  /** `type`: 1 points received, 2 points spent. */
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

  queryServiceAccount: mall2<WalletBalance>(openPaths.myShop.queryServiceAccount),
  listAccountTransfers: mall2<
    ListPage<AccountTransfer>,
    { pageNum: number; pageSize: number; type: 2; days: 30 | ''; beginDate: string; endDate: string }
  >('/api/vrelOrder/queryShopOrderListCopy'),
  transferOut: postOnce<null, { money: number }>('/api/vrelOrder/updateShopTXMoney'),
}
