import {
  buyFromAppStore,
  launchMiniProgram,
  openAddress,
  payWithAlipay,
  payWithSandPay,
  payWithUnionPay,
  payWithWeChat,
  type PaymentOutcome,
} from '@/kit'
import type { Services } from '@/common/services'
import { appConfig } from '@/common/settings'
import { setStored } from '@/common/stored'
import { keepReceipt } from './receipts'
import type { PayTicket } from './tickets'

declare module '@/common/stored' {
  interface Stored {
    /** The cashier's address, for the page that shows it: the mall's, and that of the promotion market. */
    kelvoAppPayUrl: string
    kelvoPayUrl: string
    /** The page of the account for goods money that a partner of the market keeps. */
    accountPayUrl: string
    /** A bank's page as HTML, where a server other than the mall's has given it. */
    unionPay_url: string
  }
}

/**
 * "unknown": the person is back, and only the server can tell how it ended. "away": it goes on in another page or app,
 * and the page below hears when he comes back.
 */
export type PaymentEnd = PaymentOutcome | 'unknown' | 'away'

/** Apps that take payments by a link. */
const payingApps = ['weixin', 'alipays', 'alipay']

/** Hands a payment to whoever takes the money. */
export async function startPayment(
  { $common: { routerJump } }: Services,
  ordernum: string,
  ticket: Exclude<PayTicket, { method: 'balance' }>,
): Promise<PaymentEnd> {
  switch (ticket.method) {
    case 'weChat':
      return payWithWeChat(ticket.order)
    case 'alipay':
      return payWithAlipay(ticket.order)
    case 'unionPay':
      return payWithUnionPay(ticket.order, appConfig.returnScheme)
    case 'sandPay': {
      const end = await payWithSandPay(ticket.order)
      if (end === 'home') routerJump('/pages/home', 'switchTab')
      return typeof end === 'string' ? 'unknown' : end
    }
    case 'appStore': {
      const end = await buyFromAppStore(ticket.productId)
      if (typeof end === 'string' || 'failed' in end) return end
      keepReceipt(ordernum, end.receipt)
      return 'unknown'
    }
    case 'miniProgram':
      return (await launchMiniProgram(ticket.program)) ? 'unknown' : { failed: '当前环境不支持微信操作!' }
    case 'link':
      return (await openAddress(ticket.address, payingApps)) ? 'away' : { failed: '无法打开支付应用' }
    case 'cashier': {
      const isPromotion = ticket.market === 'promotion'
      setStored(isPromotion ? 'kelvoPayUrl' : 'kelvoAppPayUrl', ticket.address)
      routerJump(isPromotion ? '/pages_promotion/pay' : '/pages_user/order/payH5')
      return 'away'
    }
    case 'bank': {
      const page = '/pages_user/unionPay/unionPay'
      if ('html' in ticket) setStored('unionPay_url', ticket.html)
      routerJump('html' in ticket ? `${page}?isOrder=true` : `${page}?orderId=${ticket.orderId}`)
      return 'away'
    }
  }
}
