import { toast } from '@/kit'
import { bankCardsApi } from '@/common/api/bankCards'
import { useApi } from '@/common/api/endpoint'
import { tryDecrypt } from '@/common/cipher'
import { useRecord } from '@/components/useRecord'

/** The user's bank card for payouts, if any, with the state of its last change. */
export function useBoundCard() {
  const api = useApi(bankCardsApi)
  return useRecord(async () => {
    const [bound, latest] = await Promise.all([api.queryBoundCard(), api.latestApplyRecord()])
    if (!bound?.success) return bound
    // Without a response about the change, the card is still shown.
    if (latest && !latest.success) void toast(latest.message)
    const change = latest?.success ? latest.data : undefined
    return { ...bound, data: { card: tryDecrypt(bound.data), change } }
  })
}
