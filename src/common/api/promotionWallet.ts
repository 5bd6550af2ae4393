import type { ListPage, Paging, PagingByNo } from '../reply'
import { market, marketOnce, withoutUserId, promotion } from './endpoint'
import type { Yuan } from './goods'

/** An income or expense of the user's goods balance. */
export interface GoodsBalanceEntry {
  shopName: string
  create_time: string
  /** Negative for expenses. */
  totalAmount: Yuan
}

/** The user's balance with the market, or with one of its enterprises. */
export interface MarketBalance {
  shopId?: string
  shopName: string
  shopImageUrl?: string
  walletShop: Yuan
  /** Whether the balance can only be spent with this enterprise. */
  isShop?: boolean
}

export interface TransferOut {
  moneyNum: string
  /** The management password. */
  securityPwd: string
  /** "3" for a balance with an enterprise. */
  type: '2' | '3'
  shopId: string | null
}

export interface TransferOutRecord {
  oderId: string
  /** Empty for the balance with the market. */
  shopName?: string
  paymentState: number
  createTime: string
  totaAmount: Yuan
}

/** Whether a transfer requires a company account because of its amount. */
export interface CompanyAccountRequirement {
  isSinglePenTen?: boolean
  isExceedingTheLimit?: boolean
  isOpenPublicAccount?: boolean
}

/** An account with a partner that can also receive the goods balance. */
export interface PartnerAccount {
  isPayChannel?: boolean
  url?: string
}

/** An enterprise's account for bank transfers. */
export interface PayeeAccount {
  accountName?: string
  bankNumber?: string
  bankName?: string
  /** The bank code of the branch. */
  bankNo?: string
  productName?: string
  shopId?: string
  shopName?: string
}

export interface MarketRemittance extends Pick<
  PayeeAccount,
  'accountName' | 'bankNumber' | 'bankName' | 'productName' | 'shopName'
> {
  name: string
  time: string
  amount: string
  /** Picture URLs, joined by commas. */
  voucher: string
  productId: string
  shopId: string
}

export interface MarketRemittanceRecord {
  name: string
  amount: Yuan
  shopName?: string
  time?: string
  status: number
  /** Why the transfer was refused or voided. */
  reason?: string
}

/** A company that receives large amounts on behalf of the user. */
export interface CompanyAccountForm {
  enterpriseName: string
  corporateSocialCode: string
  address: string
  fullFacePhoto: string
  backFacePhoto: string
  handFacePhoto: string
  realName: string
  cardId: string
  businessLicense: string
  affiliatedBank: string
  affiliatedBankBranch: string
  bankAccountName: string
  bankCardCode: string
  phone: string
  code: string
}

export interface MarketBank {
  bankName: string
  bankCode?: string
  /** The bank code of the branch. */
  unionBankNo?: string
}
interface BankPage {
  rows: MarketBank[]
  totalPage: number
}
type BankQuery = PagingByNo & { keyword: string; target: string; totalPage: number }

export const promotionWalletApi = {
  queryWallet: market<{ money?: Yuan; pvWallet?: Yuan }>('/api/trade/selectWalletInfo'),
  listEntries: market<ListPage<GoodsBalanceEntry>, Paging>('/api/pvshop/queryWallDetailsAll'),
  queryPartnerBalance: market<{ jsonObject?: { amount?: Yuan; walletUrl?: string }; isPayChannel?: boolean }>(
    '/api/common/ky/walletBalanceEnquiry',
  ),
  queryPartnerAccount: market<PartnerAccount>('/api/common/ky/walletPersonalCenter'),
  isOpenAccount: market<{ openAccount?: boolean; url?: string }>('/api/ky/isOpenAccount'),

  listBalances: market<MarketBalance[]>('/api/pvshop/queryShopList'),
  /** Whether the amount can be transferred. */
  checkTransfer: market<null, { moneyNum: string }>('/api/login/insertOutGoldenQuery'),
  isOpenPublicAccount: market<CompanyAccountRequirement, { money: Yuan }>(
    '/api/publicAccountInformation/isOpenPublicAccount',
  ),
  transferOut: marketOnce<null, TransferOut>('/api/login/insertOutGolden'),
  // The path ends in an encoded space.
  listTransfers: market<ListPage<TransferOutRecord>, Paging & { types: 4 }>(
    '/api/pvshop/queryWallDetails%20',
  ),
  cancelTransfer: market<null, { oderId: string }>('/api/order/apply-cancel', {
    ...withoutUserId,
    write: true,
  }),

  queryPayee: market<PayeeAccount, { shopId: string }>('/api/pvshop/queryInfo', withoutUserId),
  remit: marketOnce<null, MarketRemittance>('/api/login/recharge'),
  listRemittances: market<ListPage<MarketRemittanceRecord>, PagingByNo>('/api/login/listPage'),

  openPublicAccount: market<null, CompanyAccountForm>('/api/publicAccountInformation/openPublicAccount', {
    write: true,
  }),
  /** Reads an identity card. `success` is "失败", or JSON with `num` and `name`. */
  readIdCard: promotion<{ success: string }, { cardType: 'face'; url: string }>('/api/common/sfzImg'),
  listBanks: market<BankPage, BankQuery>('/api/xmPay/bankListPage', withoutUserId),
  listBranches: market<BankPage, BankQuery>('/api/xmPay/bankInfoListPage', withoutUserId),
  /** `phone` is encrypted. */
  sendCode: promotion<null, { phone: string | undefined; country_code: '86'; type?: 0 }>(
    '/api/common/sms/pwd',
  ),
}
