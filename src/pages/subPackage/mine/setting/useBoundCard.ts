import { bankCardsApi } from '@/common/api/bankCards'
import { useApi } from '@/common/api/endpoint'
import { tryDecrypt } from '@/common/cipher'
import { useRecord } from '@/components/useRecord'

/** The bank card to which the user's money is paid out, if there is one, and what became of its last change. */
export function useBoundCard() {
  const api = useApi(bankCardsApi)
  return useRecord(async () => {
    const [bound, latest] = await Promise.all([api.queryBoundCard(), api.latestApplyRecord()])
    if (!bound?.success) return bound
    // Without an answer about the change, the card shows all the same; then nobody knows whether it can be changed.
    const change = latest?.success ? latest.data : undefined
    return { ...bound, data: { card: tryDecrypt(bound.data), change } }
  })
}
