import type { ListPage, PagingByNo } from '../reply'
import { accountIdAs, portal, portalOnce } from './endpoint'

/** What can be bought at once. */
export interface FirePowerPackage {
  /** In yuan. */
  price: number
  firepowerIos: number
  firepowerAndroid: number
  applePayId: string
}

/** 1 WeChat, 2 its mini program, 3 Alipay, 4 and 7 union pay, 5 App Store, 6 Alipay's mini program. */
export type LivePayChannel = 1 | 2 | 3 | 4 | 5 | 6 | 7

/** What a phone's payment service needs. Except for WeChat, `prepayid` holds all of it, as text or JSON. */
export interface LivePayment {
  prepayid: string
  appid?: string
  nonceStr?: string
  package?: string
  partnerid?: string
  timeStamp?: string
  paySign?: string
}

/** A recharge, or what was given in a room. */
export interface FirePowerEntry {
  payTime?: string
  rechargeFirePower?: number
  /** 1: bought in a live room. */
  rechargePortal?: number
  sendGiftTime?: string
  giftName?: string
  giftNum?: number
  giftFirepower?: number
  ownerName?: string
  ownerIcon?: string
  roomNo?: string
}

/** A gift that was given in a room. */
export interface GivenFirePower {
  giftName: string
  quantity: number
  giftFirepower: number
  createdTime: string
  ownerName: string
}

/** Fire power: the money of live rooms, with which gifts are paid. */
export const firePowerApi = {
  getWalletBalance: portal<{ walletBalance: number } | null>(
    '/portal/dreamer/pay/wallet/balance',
    accountIdAs('userId'),
  ),
  listPackages: portal<FirePowerPackage[] | null>('/portal/api/firepower/listAllByMultiLevelCache'),
  /** How much a yuan buys: that of Android holds for all. */
  getRatio: portal<{ firepowerAndroid: number } | null>(
    '/portal/api/firepowerCfg/getFirepowerCfgByMultiLevelCache',
  ),

  listChannels: portal<{ code: LivePayChannel; desc: string }[] | null>('/portal/dreamer/pay/channel/list'),
  createRecharge: portalOnce<
    { orderNo: string } | null,
    {
      payChannel: LivePayChannel
      /** 1 in a live room, 2 in the wallet. */
      rechargePortal: 1 | 2
      /** In yuan. */
      amount: number | string
      /** 2 on an iPhone. */
      payDevice: 1 | 2
    }
  >('/portal/dreamer/pay/create/order', {
    userFields: ({ accountId, accountName }) => ({ userId: accountId, userName: accountName }),
  }),
  signPayment: portal<LivePayment | null, { orderNo: string; payChannel: LivePayChannel; appIdType: true }>(
    '/portal/dreamer/pay/unified/sign',
  ),
  /** 0 failed, 1 paid, 2 waiting, 3 paid elsewhere. */
  getRecharge: portal<{ payState: 0 | 1 | 2 | 3 } | null, { orderNo: string }>(
    '/portal/dreamer/pay/order/info',
  ),
  /** A receipt that is refused now is handed in again: nobody can do anything about it. */
  notifyApplePay: portal<unknown, { orderNo: string; receipt: string }>('/portal/api/apple/pay/notify', {
    quiet: true,
  }),

  /** Of a month: "2026-05-01". Type 3 are recharges. */
  pageInAndOut: portal<ListPage<FirePowerEntry>, PagingByNo & { selectTime: string; type: number }>(
    '/portal/dreamer/pay/inAndOut/page',
    accountIdAs('userId', 'accountId'),
  ),
  /** The gifts given in one room. */
  pageGifts: portal<ListPage<GivenFirePower>, PagingByNo & { roomNo: string }>(
    '/portal/dreamer/pay/inAndOut/firePowerInfoList',
    accountIdAs('userId', 'accountId'),
  ),
}
