import { openAddress, payWithAlipay, payWithUnionPay, payWithWeChat, type PaymentOutcome } from '@/kit'
import type { Services } from '@/common/services'
import { appConfig } from '@/common/settings'
import { setStored } from '@/common/stored'
import { channelOf } from './channels'
import type { PayTicket } from './payWays'

declare module '@/common/stored' {
  interface Stored {
    /** The cashier's address, for the page that shows it. */
    kelvoAppPayUrl: string
  }
}

/** "away": it goes on in another page or app, which does not tell how it ends. */
export type PaymentEnd = PaymentOutcome | 'away'

const unreadable = { failed: '支付信息有误，请选择其他支付方式' }
/** Apps that take payments by a link. */
const payingApps = ['weixin', 'alipays', 'alipay']

/** Hands an order to the payer of the chosen channel. */
export async function startPayment(services: Services, code: number, ticket: PayTicket): Promise<PaymentEnd> {
  if (typeof ticket !== 'string') return payWithWeChat(ticket)
  const { road } = channelOf(code)
  if (road === 'alipay') return payWithAlipay(ticket)
  if (road === 'unionPay') {
    const transaction = code === 118 ? readText(ticket, 'metadata', 'transFlwNo') : ticket
    return transaction ? payWithUnionPay(transaction, appConfig.returnScheme) : unreadable
  }
  if (road === 'link') {
    const link = readText(ticket, 'mp_param')
    if (!link) return unreadable
    return (await openAddress(link, payingApps)) ? 'away' : { failed: '无法打开支付应用' }
  }
  if (road !== 'cashier') return unreadable
  setStored('kelvoAppPayUrl', ticket)
  services.$common.routerJump('/pages_user/order/payH5')
  return 'away'
}

/** A text within a record that is written as JSON. */
function readText(json: string, ...path: string[]) {
  try {
    const found = path.reduce<unknown>(
      (record, field) => (record as Record<string, unknown> | undefined)?.[field],
      JSON.parse(json),
    )
    return typeof found === 'string' ? found : undefined
  } catch {
    return undefined
  }
}
