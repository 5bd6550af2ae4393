import { useApp } from '@/common/services'
import type { PaySheetResult } from './usePayment'

/** Data for the page that shows the result of a payment. */
export interface PaymentResultData extends Pick<PaySheetResult, 'payt' | 'price'> {
  /** Path of the list that contains the order. Default: the shopper's orders. */
  orders?: string
}

/**
 * Returns a callback that opens the result page of a payment.
 *
 *     const payment = usePayment(usePaymentResultPage())
 */
export function usePaymentResultPage(orders?: string, method: 'redirectTo' | 'navigateTo' = 'redirectTo') {
  const { routerJump } = useApp().$common
  return ({ payt, price }: Pick<PaySheetResult, 'payt' | 'price'>) =>
    routerJump('/pages_other/paySuccess', method, {
      data: { payt, price, orders } satisfies PaymentResultData,
    })
}
