import { Capacitor, registerPlugin } from '@capacitor/core'
import { failureText } from './failure'
import { hasPhone, simulatedBy } from './simulated/standIn'

export type PaymentOutcome = 'paid' | 'cancelled' | { failed: string }

/** What the mall's server has signed for a payment with WeChat; passed on unchanged. */
export interface WeChatOrder {
  prepayid: string
  [field: string]: unknown
}

/** The phone's payment services. An app brings them as a plugin of its own (docs/phone.md). */
export interface PaymentsPlugin {
  payWithWeChat(order: WeChatOrder): Promise<PaymentResult>
  payWithAlipay(order: { order: string }): Promise<PaymentResult>
  payWithUnionPay(order: { order: string; backScheme: string }): Promise<PaymentResult>
  /** Opens the cashier of SandPay, which does not tell whether the money was paid. `home`: on to the home page. */
  openSandPay(cashier: { order: object }): Promise<{ action?: 'home' | (string & {}) }>
  /** Gives the receipt by which the server checks the purchase. */
  buyFromAppStore(product: { productId: string }): Promise<PaymentResult & { receipt?: string }>
}

export interface PaymentResult {
  result: 'success' | 'cancel' | 'failed'
  detail?: string
}

const payments = /* @__PURE__ */ registerPlugin<PaymentsPlugin>('Payments', {
  web: simulatedBy(async () => (await import('./simulated/payments')).simulatedPayments),
})

/** Whether this phone, or this build of the app, has them. */
export const hasPayments = () => hasPhone() && Capacitor.isPluginAvailable('Payments')

export const payWithWeChat = (order: WeChatOrder) => outcomeOf(payments.payWithWeChat(order))

/** Pays the order that the server has written as one text. */
export const payWithAlipay = (order: string) => outcomeOf(payments.payWithAlipay({ order }))

/** Pays by transaction number; `backScheme` leads back to this app. */
export const payWithUnionPay = (order: string, backScheme: string) =>
  outcomeOf(payments.payWithUnionPay({ order, backScheme }))

/** Opens SandPay's cashier, or the person's account there. Only the server learns how a payment ends. */
export async function payWithSandPay(order: object): Promise<'home' | 'back' | { failed: string }> {
  try {
    return (await payments.openSandPay({ order })).action === 'home' ? 'home' : 'back'
  } catch (error) {
    return { failed: failureText(error, '支付失败') }
  }
}

/** Buys a product of the App Store. The receipt must not be lost: its server alone gives what was bought. */
export async function buyFromAppStore(productId: string) {
  const purchase = payments.buyFromAppStore({ productId })
  const outcome = await outcomeOf(purchase)
  return outcome === 'paid' ? { receipt: (await purchase).receipt ?? '' } : outcome
}

async function outcomeOf(payment: Promise<PaymentResult>): Promise<PaymentOutcome> {
  try {
    const { result, detail = '支付失败' } = await payment
    if (result === 'failed') return { failed: detail }
    return result === 'success' ? 'paid' : 'cancelled'
  } catch (error) {
    return { failed: failureText(error, '支付失败') }
  }
}
