import { toast, type MiniProgram, type WeChatOrder } from '@/kit'
import { readRecord } from '@/common/readRecord'
import { ReportedError } from '@/common/reply'
import type { PaymentMethod } from './channels'

/** What a server returns for a started payment: the method, and the data that it needs. */
export type PayTicket = (
  | { method: 'weChat'; order: WeChatOrder }
  | { method: 'alipay' | 'unionPay'; order: string }
  | { method: 'sandPay'; order: object }
  | { method: 'appStore'; productId: string }
  | { method: 'miniProgram'; program: MiniProgram }
  /** The promotion market has its own cashier page. */
  | { method: 'cashier'; address: string; market?: 'promotion' }
  | { method: 'bank'; orderId: string }
  | { method: 'bank'; html: string }
  | { method: 'link'; address: string }
  /** The server has already charged the balance. */
  | { method: 'balance' }
) & {
  /** The payment's id, for servers that look up the state by payment instead of by order. */
  payment?: string
  /** The server has created a bill for this payment alone, so the order can be charged again by the next one. */
  isNewBill?: boolean
  /** This payment only tops up the user's account, from which the order is paid afterwards. */
  isDeposit?: boolean
}

/**
 * Reads the text in which servers encode the data for a payment method. When the data is missing, shows a toast that
 * asks for another channel, and throws.
 */
export function readTicket(method: PaymentMethod | undefined, text = ''): PayTicket {
  const isRecord = text.startsWith('{')
  // Older servers send a cashier's page for some channels of the phone.
  if (method === 'unionPay' && /^https?:/.test(text)) return { method: 'cashier', address: text }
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
  const message = '支付信息有误，请选择其他支付方式'
  void toast(message)
  throw new ReportedError(message)
}

/** Returns the text at a path within a JSON object. */
export function readText(json: string, ...path: string[]) {
  const found = path.reduce<unknown>(
    (record, field) => (record as Record<string, unknown> | undefined | null)?.[field],
    readRecord(json),
  )
  return typeof found === 'string' || Number.isSafeInteger(found) ? String(found) : undefined
}

/** Maps a WeChat order from the field names of the servers to those of WeChat's payment service. */
export const weChatOrder = ({
  appid,
  partnerid,
  prepayid,
  ...signed
}: Record<string, unknown>): WeChatOrder => ({
  appid,
  partnerid,
  prepayid: String(prepayid ?? ''),
  package: 'Sign=WXPay',
  noncestr: signed.nonceStr,
  timestamp: signed.timeStamp,
  sign: signed.paySign,
})
