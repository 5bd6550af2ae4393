/** The way in which a channel takes the money of an order; `PayTicket` has what each needs for it. */
export type PaymentMethod =
  /** The phone's payment services. */
  | 'weChat'
  | 'alipay'
  | 'unionPay'
  | 'sandPay'
  | 'appStore'
  /** A mini program of WeChat. */
  | 'miniProgram'
  /** A partner's page, which stands in a page of the app. */
  | 'cashier'
  /** A bank's page, which comes as HTML. */
  | 'bank'
  /** An address outside the app: a web page, or another app. */
  | 'link'
  /** From what the person has with the server, which takes it itself. */
  | 'balance'
  /** From a franchise store's funds, as the order is placed. */
  | 'funds'
  /** Not now. */
  | 'later'

export type ChannelIcon =
  | 'weChat'
  | 'alipay'
  | 'unionPay'
  | 'quickPass'
  | 'appStore'
  | 'card'
  | 'transfer'
  | 'funds'
  | 'coupon'
  | 'other'

export interface Channel {
  icon: ChannelIcon
  /** None where this app cannot pay: the channel belongs to another market. */
  method?: PaymentMethod
  /** The code under which a payment is reported, when it is not the channel's own. */
  payt?: number
}

/**
 * Every channel of the mall by its code, as lists, orders and results name it. Other servers mean other channels by the
 * same codes: their areas have tables of their own.
 */
const channels: Record<number, Channel> = {
  1: { icon: 'weChat', method: 'weChat' },
  2: { icon: 'alipay', method: 'alipay' },
  3: { icon: 'unionPay', method: 'later' },
  4: { icon: 'unionPay', method: 'bank' },
  7: { icon: 'funds' },
  21: { icon: 'unionPay' },
  30: { icon: 'card' },
  31: { icon: 'card' },
  104: { icon: 'funds', method: 'funds' },
  130: { icon: 'transfer', method: 'funds' },
  110: { icon: 'weChat', method: 'cashier' },
  111: { icon: 'alipay', method: 'cashier' },
  112: { icon: 'card', method: 'cashier' },
  113: { icon: 'card', method: 'cashier' },
  114: { icon: 'quickPass', method: 'cashier' },
  115: { icon: 'quickPass', method: 'cashier' },
  116: { icon: 'quickPass', method: 'cashier' },
  117: { icon: 'alipay', method: 'alipay', payt: 2 },
  118: { icon: 'quickPass', method: 'unionPay' },
  120: { icon: 'quickPass', method: 'cashier' },
  121: { icon: 'card', method: 'cashier' },
  131: { icon: 'quickPass', method: 'unionPay', payt: 118 },
  132: { icon: 'alipay', method: 'link' },
  133: { icon: 'card', method: 'cashier' },
  140: { icon: 'quickPass', method: 'unionPay', payt: 118 },
  141: { icon: 'card', method: 'cashier' },
  142: { icon: 'card', method: 'cashier' },
}

const alipayAndVouchers = 11

/** What people call it, where the server does not say. */
export const channelNames: Record<ChannelIcon, string> = {
  weChat: '微信支付',
  alipay: '支付宝',
  unionPay: '银联支付',
  quickPass: '云闪付',
  appStore: 'App Store',
  card: '银行卡支付',
  transfer: '转账支付',
  funds: '货款支付',
  coupon: '优惠券支付',
  other: '其他支付方式',
}

export const channelOf = (code: number): Channel => channels[code] ?? { icon: 'other' }

/** The code that an order keeps when it is placed to be paid by this channel. */
export const orderChannelCode = (code: number, vouchers: boolean) =>
  vouchers && channelOf(code).method === 'alipay' ? alipayAndVouchers : code
