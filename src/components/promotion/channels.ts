import type { Channel } from '../payment/channels'
import type { CodeTable } from '@/common/orders/states'

/**
 * The promotion market's channels by code. The mall uses the same codes for other channels. Channels without a method
 * belong to older versions of the app and are rejected before an order is placed.
 */
const channels: Record<number, Channel> = {
  1: { icon: 'weChat', method: 'weChat' },
  2: { icon: 'alipay', method: 'alipay' },
  3: { icon: 'funds' },
  4: { icon: 'funds', method: 'balance' },
  21: { icon: 'unionPay', method: 'bank' },
  30: { icon: 'card', method: 'sandPay' },
  31: { icon: 'card', method: 'sandPay' },
  32: { icon: 'transfer', method: 'later' },
  33: { icon: 'alipay', method: 'cashier' },
  34: { icon: 'card', method: 'cashier' },
  35: { icon: 'funds', method: 'cashier' },
  36: { icon: 'weChat', method: 'cashier' },
  37: { icon: 'quickPass', method: 'cashier' },
  38: { icon: 'alipay', method: 'cashier' },
  39: { icon: 'card', method: 'cashier' },
  40: { icon: 'quickPass', method: 'unionPay' },
  41: { icon: 'weChat', method: 'miniProgram' },
  42: { icon: 'weChat', method: 'cashier' },
  43: { icon: 'alipay', method: 'cashier' },
  45: { icon: 'alipay', method: 'cashier' },
  46: { icon: 'quickPass' },
  47: { icon: 'quickPass', method: 'cashier' },
  49: { icon: 'quickPass', method: 'cashier' },
  50: { icon: 'card', method: 'cashier' },
  51: { icon: 'quickPass', method: 'unionPay' },
  52: { icon: 'alipay', method: 'link' },
  53: { icon: 'card', method: 'cashier' },
  54: { icon: 'quickPass', method: 'unionPay' },
  55: { icon: 'card', method: 'cashier' },
  56: { icon: 'card', method: 'cashier' },
  116: { icon: 'quickPass' },
  117: { icon: 'alipay' },
  120: { icon: 'quickPass' },
  121: { icon: 'quickPass' },
}
export const marketChannel = (code: number): Channel => channels[code] ?? { icon: 'other' }

/** Goods money, a bank transfer to the enterprise, and the accounts with payment partners. */
export const marketCodes = { goodsMoney: 4, transfer: 32, cloudAccount: 31, moneyAccount: 35 }

/** Labels of the payment method of an order. */
export const paidInMarket: CodeTable = {
  1: '微信',
  2: '支付宝',
  3: '线下付款',
  4: '货款',
  5: '验证',
  20: '货款',
  21: '银联支付',
  30: '杉德快捷',
  31: '杉德云账户',
  33: 'kelvoPay-支付宝',
  34: 'kelvoPay-快捷支付',
  35: 'kelvoPay-货款账户',
  36: 'kelvoPay-微信支付',
  37: 'kelvoPay-云闪付',
  38: 'kelvoPay-支付宝-连连',
  39: 'kelvoPay-快捷支付-连连',
  40: 'kelvoPay-云闪付-连连',
  41: 'kelvoPay-微信-连连',
  42: 'kelvoPay-微信-易宝',
  43: 'kelvoPay-支付宝-易宝',
  45: '汇付天下-支付宝',
  47: 'HF-云闪付',
  48: 'LL-快捷支付',
  49: '鲲鹏-云闪付',
  50: '批量批发货款',
  53: 'LL-快捷支付',
  54: 'SXY-云闪付',
  55: 'SXY-批量批发',
  56: 'SXY-快捷支付',
  116: 'KP-云闪付',
  117: 'LS-支付宝',
  118: 'LL-云闪付',
  120: 'LL-快捷支付',
  121: '批量批发货款',
  131: 'ZJ-云闪付',
  132: 'ZJ-支付宝',
}
