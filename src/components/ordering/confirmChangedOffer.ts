import { modal, toast } from '@/kit'
import type { DeliveryAddress } from '../address/useDeliveryAddress'
import type { Payment } from '../payment/usePayment'

interface Offer {
  /** What the goods cost as the page shows them, with its unit. */
  total: () => string
  /** Asks what is offered now. */
  renew: () => Promise<unknown>
  /** Why it cannot be ordered as it stands then: the page shows what is left. */
  fault?: () => unknown
  delivery: DeliveryAddress
  payment: Payment
  buy: () => unknown
}

/**
 * After a refused order: where the goods have another price by now, or would go to another address since theirs has been
 * deleted, the buyer sees it, and decides anew.
 */
export async function confirmChangedOffer({ total, renew, fault, delivery, payment, buy }: Offer) {
  const [before, to] = [total(), delivery.address?.id]
  await Promise.all([renew(), delivery.renew()])
  if (delivery.address?.id !== to) {
    payment.close()
    return void toast('收货地址有变化，请确认')
  }
  if (fault?.()) return payment.close()
  if (total() === before) return
  payment.close()
  const content = `现在共${total()}，刚才是${before}。是否继续购买？`
  if (await modal({ title: '商品价格有变化', content })) await buy()
}
