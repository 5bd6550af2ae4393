import type { ListPage, Paging, PagingByNo } from '../reply'
import { market, marketOnce, withoutUserId, promotion } from './endpoint'
import type { Yuan } from './goods'

/** Money that came to the user for his goods, or went out. */
export interface GoodsMoneyEntry {
  shopName: string
  create_time: string
  /** Below 0 it went out. */
  totalAmount: Yuan
}

/** What the user has with the market, or with one of its enterprises. */
export interface MarketPurse {
  shopId?: string
  shopName: string
  shopImageUrl?: string
  walletShop: Yuan
  /** It can be spent with this enterprise only. */
  isShop?: boolean
}

export interface TransferOut {
  moneyNum: string
  /** The management password. */
  securityPwd: string
  /** "3" from what he has with an enterprise. */
  type: '2' | '3'
  shopId: string | null
}

export interface TransferOutRecord {
  oderId: string
  /** Empty for what was with the market. */
  shopName?: string
  paymentState: number
  createTime: string
  totaAmount: Yuan
}

/** Whether an amount is so large that it only goes to a company's account. */
export interface CompanyAccountNeed {
  isSinglePenTen?: boolean
  isExceedingTheLimit?: boolean
  isOpenPublicAccount?: boolean
}

/** The account with a partner to which goods money can go as well. */
export interface PartnerAccount {
  isPayChannel?: boolean
  url?: string
}

/** Where an enterprise takes money by bank transfer. */
export interface PayeeAccount {
  accountName?: string
  bankNumber?: string
  bankName?: string
  /** By which banks know the branch. */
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
  /** Addresses of pictures, joined by ",". */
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
  /** Why it was refused, or is void. */
  reason?: string
}

/** A company that takes large amounts for the user. */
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
  /** Of a branch. */
  unionBankNo?: string
}
type BankQuery = PagingByNo & { keyword: string; target: string; totalPage: number }

export const promotionWalletApi = {
  queryWallet: market<{ money?: Yuan; pvWallet?: Yuan }>('/api/trade/selectWalletInfo'),
  listEntries: market<ListPage<GoodsMoneyEntry>, Paging>('/api/pvshop/queryWallDetailsAll'),
  queryPartnerBalance: market<{ jsonObject?: { amount?: Yuan; walletUrl?: string }; isPayChannel?: boolean }>(
    '/api/common/ky/walletBalanceEnquiry',
  ),
  queryPartnerAccount: market<PartnerAccount>('/api/common/ky/walletPersonalCenter'),
  isOpenAccount: market<{ openAccount?: boolean; url?: string }>('/api/ky/isOpenAccount'),

  listPurses: market<MarketPurse[]>('/api/pvshop/queryShopList'),
  /** Whether so much can go out. */
  checkTransfer: market<null, { moneyNum: string }>('/api/login/insertOutGoldenQuery'),
  isOpenPublicAccount: market<CompanyAccountNeed, { money: Yuan }>(
    '/api/publicAccountInformation/isOpenPublicAccount',
  ),
  transferOut: marketOnce<null, TransferOut>('/api/login/insertOutGolden'),
  // The path ends in a blank.
  listTransfers: market<ListPage<TransferOutRecord>, Paging & { types: 4 }>(
    '/api/pvshop/queryWallDetails%20',
  ),
  takeBack: market<null, { oderId: string }>('/api/order/apply-cancel', { ...withoutUserId, write: true }),

  queryPayee: market<PayeeAccount, { shopId: string }>('/api/pvshop/queryInfo', withoutUserId),
  remit: marketOnce<null, MarketRemittance>('/api/login/recharge'),
  listRemittances: market<ListPage<MarketRemittanceRecord>, PagingByNo>('/api/login/listPage'),

  openPublicAccount: market<null, CompanyAccountForm>('/api/publicAccountInformation/openPublicAccount', {
    write: true,
  }),
  /** Reads an identity card: "失败", or `num` and `name` as JSON. */
  readIdCard: promotion<{ success: string }, { cardType: 'face'; url: string }>('/api/common/sfzImg'),
  listBanks: market<ListPage<MarketBank>, BankQuery>('/api/xmPay/bankListPage', withoutUserId),
  listBranches: market<ListPage<MarketBank>, BankQuery>('/api/xmPay/bankInfoListPage', withoutUserId),
  /** `phone` is encrypted. */
  sendCode: promotion<null, { phone: string | undefined; country_code: '86'; type?: 0 }>(
    '/api/common/sms/pwd',
  ),
}
