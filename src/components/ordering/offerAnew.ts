import { modal } from '@/kit'
import type { Payment } from '../payment/usePayment'

interface Offer {
  /** What the goods cost as the page shows them, with its unit. */
  total: () => string
  /** Asks for the prices of now. */
  renew: () => Promise<unknown>
  payment: Payment
  buy: () => unknown
}

/** After a refused order: where the goods have another price by now, the buyer sees it, and decides anew. */
export async function offerAnew({ total, renew, payment, buy }: Offer) {
  const before = total()
  await renew()
  if (total() === before) return
  payment.close()
  const content = `现在共${total()}，刚才是${before}。是否继续购买？`
  if (await modal({ title: '商品价格有变化', content })) await buy()
}
