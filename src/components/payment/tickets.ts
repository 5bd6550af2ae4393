import { toast, type MiniProgram, type WeChatOrder } from '@/kit'
import { readRecord } from '@/common/readRecord'
import { ReportedError } from '@/common/reply'
import type { PaymentMethod } from './channels'

/** What a server gives for a payment that has begun: the method that it takes, and what is needed on it. */
export type PayTicket = (
  | { method: 'weChat'; order: WeChatOrder }
  | { method: 'alipay' | 'unionPay'; order: string }
  | { method: 'sandPay'; order: object }
  | { method: 'appStore'; productId: string }
  | { method: 'miniProgram'; program: MiniProgram }
  /** The promotion market has a page of its own for it. */
  | { method: 'cashier'; address: string; market?: 'promotion' }
  | { method: 'bank'; orderId: string }
  | { method: 'bank'; html: string }
  | { method: 'link'; address: string }
  /** The server has taken the money. */
  | { method: 'balance' }
) & {
  /** The payment's own number, where its server is not asked by that of the order. */
  payment?: string
  /** First the person fills up an account of his: that pays for nothing yet. */
  isDeposit?: boolean
}

/** Reads the one text in which servers write what a channel needs. Asks for another channel when it is missing. */
export function readTicket(method: PaymentMethod | undefined, text = ''): PayTicket {
  const isRecord = text.startsWith('{')
  if (method === 'alipay' && text) return { method, order: text }
  if (method === 'unionPay') {
    const order = isRecord ? readText(text, 'metadata', 'transFlwNo') : text
    if (order) return { method, order }
  }
  if (method === 'link') {
    const address = isRecord ? readText(text, 'mp_param') : text
    if (address) return { method, address }
  }
  if (method === 'cashier' && text) return { method, address: text }
  const unreadable = '支付信息有误，请选择其他支付方式'
  void toast(unreadable)
  throw new ReportedError(unreadable)
}

/** A text within a record that is written as JSON. */
export function readText(json: string, ...path: string[]) {
  const found = path.reduce<unknown>(
    (record, field) => (record as Record<string, unknown> | undefined | null)?.[field],
    readRecord(json),
  )
  return typeof found === 'string' ? found : undefined
}

/** WeChat's order under the names that its service knows, from those that servers write. */
export const weChatOrder = ({
  appid,
  partnerid,
  prepayid,
  ...signed
}: Record<string, unknown>): WeChatOrder => ({
  appid,
  partnerid,
  prepayid: String(prepayid ?? ''),
  package: signed.package ?? 'Sign=WXPay',
  noncestr: signed.nonceStr,
  timestamp: signed.timeStamp,
  sign: signed.paySign,
})
