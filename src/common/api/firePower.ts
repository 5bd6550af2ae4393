import type { ListPage, PagingByNo } from '../reply'
import { accountIdAs, portal, portalOnce } from './endpoint'

/** A recharge package. */
export interface FirePowerPackage {
  /** In yuan. */
  price: number
  firepowerIos: number
  firepowerAndroid: number
  applePayId: string
}

/** 1 WeChat, 2 WeChat mini program, 3 Alipay, 4 and 7 UnionPay, 5 App Store, 6 Alipay mini program. */
export type LivePayChannel = 1 | 2 | 3 | 4 | 5 | 6 | 7

export interface RechargeOrder {
  payChannel: LivePayChannel
  /** 1 live room, 2 wallet. */
  rechargePortal: 1 | 2
  /** In yuan. */
  amount: number | string
  /** 1 Android, 2 iPhone. */
  payDevice: 1 | 2
}

export interface SignRequest {
  orderNo: string
  payChannel: LivePayChannel
  appIdType: true
}

/** Parameters for the phone's payment service. Except for WeChat, `prepayid` holds all of them, as text or JSON. */
export interface LivePayment {
  prepayid: string
  appid?: string
  nonceStr?: string
  package?: string
  partnerid?: string
  timeStamp?: string
  paySign?: string
}

/** A recharge, or a gift sent in a room. */
export interface FirePowerEntry {
  payTime?: string
  rechargeFirePower?: number
  /** 1 for a recharge in a live room. */
  rechargePortal?: number
  sendGiftTime?: string
  giftName?: string
  giftNum?: number
  giftFirepower?: number
  ownerName?: string
  ownerIcon?: string
  roomNo?: string
}

/** A gift sent in a room. */
export interface GiftExpense {
  giftName: string
  quantity: number
  giftFirepower: number
  createdTime: string
  ownerName: string
}

/** Fire power, the virtual currency that pays for gifts in live rooms. */
export const firePowerApi = {
  getWalletBalance: portal<{ walletBalance: number } | null>(
    '/portal/dreamer/pay/wallet/balance',
    accountIdAs('userId'),
  ),
  listPackages: portal<FirePowerPackage[] | null>('/portal/api/firepower/listAllByMultiLevelCache'),
  /** Fire power per yuan. The Android ratio applies to all phones. */
  getRatio: portal<{ firepowerAndroid: number } | null>(
    '/portal/api/firepowerCfg/getFirepowerCfgByMultiLevelCache',
  ),

  listChannels: portal<{ code: LivePayChannel; desc: string }[] | null>('/portal/dreamer/pay/channel/list'),
  createRecharge: portalOnce<{ orderNo: string } | null, RechargeOrder>('/portal/dreamer/pay/create/order', {
    userFields: ({ accountId, accountName }) => ({ userId: accountId, userName: accountName }),
  }),
  signPayment: portal<LivePayment | null, SignRequest>('/portal/dreamer/pay/unified/sign'),
  /** 0 failed, 1 paid, 2 pending, 3 paid elsewhere. */
  getRecharge: portal<{ payState: 0 | 1 | 2 | 3 } | null, { orderNo: string }>(
    '/portal/dreamer/pay/order/info',
  ),
  /** Quiet: a refused receipt is submitted again later, and the user can do nothing about it. */
  notifyApplePay: portal<unknown, { orderNo: string; receipt: string }>('/portal/api/apple/pay/notify', {
    quiet: true,
  }),

  /** Entries of a month, given as "2026-05-01". Type 3 returns recharges. */
  pageInAndOut: portal<ListPage<FirePowerEntry>, PagingByNo & { selectTime: string; type: number }>(
    '/portal/dreamer/pay/inAndOut/page',
    accountIdAs('userId', 'accountId'),
  ),
  /** Gifts the user has sent in one room. */
  pageGifts: portal<ListPage<GiftExpense>, PagingByNo & { roomNo: string }>(
    '/portal/dreamer/pay/inAndOut/firePowerInfoList',
    accountIdAs('userId', 'accountId'),
  ),
}
