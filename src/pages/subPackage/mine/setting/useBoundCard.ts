import { toast } from '@/kit'
import { bankCardsApi, type BankCardChangeRecord } from '@/common/api/bankCards'
import { useApi } from '@/common/api/endpoint'
import { decryptReply } from '@/common/cipher'
import { useRecord } from '@/components/useRecord'

/** The user's bank card for payouts, if any, with the state of its last change. */
export function useBoundCard() {
  const api = useApi(bankCardsApi)
  /** Kept when it cannot be loaded again. */
  let change: BankCardChangeRecord | null = null
  return useRecord(async () => {
    const [card, latest] = await Promise.all([api.queryBoundCard(), api.latestApplyRecord()])
    const bound = decryptReply(card)
    if (!bound?.success) return bound
    if (latest?.success) change = latest.data
    else if (latest) void toast(latest.message)
    return { ...bound, data: { card: bound.data, change } }
  })
}
