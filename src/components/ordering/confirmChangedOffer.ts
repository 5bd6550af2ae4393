import { modal, toast } from '@/kit'
import type { DeliveryAddress } from '../address/useDeliveryAddress'
import type { Payment } from '../payment/usePayment'

interface Offer {
  /** The total of the goods as shown on the page, with its unit. */
  total: () => string
  /** Reloads prices and stock. */
  reload: () => Promise<unknown>
  /** Why the goods cannot be ordered as currently offered. The page then shows the remaining stock. */
  fault?: () => unknown
  delivery: DeliveryAddress
  payment: Payment
  buy: () => unknown
}

/**
 * Called after a refused order. When the price has changed, the buyer has to confirm it. When the order would go to
 * another address, because the selected one was deleted, the buyer has to check it.
 */
export async function confirmChangedOffer({ total, reload, fault, delivery, payment, buy }: Offer) {
  const [before, to] = [total(), delivery.address?.id]
  await Promise.all([reload(), delivery.refresh()])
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
