import { useApp } from '@/common/services'
import type { PaySheetResult } from './usePayment'

/** What the page is handed that tells how a payment has ended. */
export interface PaidOrder extends Pick<PaySheetResult, 'payt' | 'price'> {
  /** Where the order stands, if not in the shopper's list. */
  orders?: string
}

/**
 * Tells on a page of its own how a payment has ended, and leads on from there.
 *
 *   const payment = usePayment(usePaidPage())
 */
export function usePaidPage(orders?: string, method: 'redirectTo' | 'navigateTo' = 'redirectTo') {
  const { routerJump } = useApp().$common
  return ({ payt, price }: Pick<PaySheetResult, 'payt' | 'price'>) =>
    routerJump('/pages_other/paySuccess', method, { data: { payt, price, orders } satisfies PaidOrder })
}
