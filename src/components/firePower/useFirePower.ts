import { bindApi } from '@/common/api/endpoint'
import { firePowerApi } from '@/common/api/firePower'
import { useApp } from '@/common/services'
import { submitStoredReceipts } from '../payment/receipts'

/** Returns a function that requests the user's fire power balance. Pending App Store purchases are credited first. */
export function useFirePower() {
  const api = bindApi(firePowerApi, useApp())
  return async () => {
    await submitStoredReceipts(receiptSender(api))
    return api.getWalletBalance()
  }
}

export const receiptSender =
  (api: ReturnType<typeof bindApi<typeof firePowerApi>>, onRefused?: (message: string) => unknown) =>
  async (orderNo: string, receipt: string) => {
    const reply = await api.notifyApplePay({ orderNo, receipt })
    if (reply?.success === false) onRefused?.(reply.message)
    return reply?.success === true
  }
