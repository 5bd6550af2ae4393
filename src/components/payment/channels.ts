/** How a channel takes the money for an order. `PayTicket` lists the data that each method needs. */
export type PaymentMethod =
  /** Payment services of the phone. */
  | 'weChat'
  | 'alipay'
  | 'unionPay'
  | 'sandPay'
  | 'appStore'
  /** A WeChat mini program. */
  | 'miniProgram'
  /** A payment partner's web page, embedded in a page of the app. */
  | 'cashier'
  /** A bank's web page, delivered as HTML. */
  | 'bank'
  /** An address outside the app: a web page or another app. */
  | 'link'
  /** The user's balance at the server, which charges it by itself. */
  | 'balance'
  /** A franchise store's funds, charged when the order is placed. */
  | 'funds'
  /** The order is placed now and paid later. */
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
  /** Missing when this app cannot pay by the channel, because it belongs to another market. */
  method?: PaymentMethod
  /** The channel code to report a payment under, when it differs from the channel's own. */
  payt?: number
}

/**
 * The mall's channels by code, as used in lists, orders and results. Other servers use the same codes for other
 * channels and have tables of their own.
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

/** Fallback for channels that the server sends without a name. */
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

/**
 * Returns the channel code to place an order with. Paying by Alipay and vouchers together has a code of its own. The
 * older payment API uses it only for channel 2.
 */
export const orderChannelCode = (
  code: number,
  { vouchers, isOlderPay }: { vouchers: boolean; isOlderPay: boolean },
) => (vouchers && (isOlderPay ? code === 2 : channelOf(code).method === 'alipay') ? alipayAndVouchers : code)
