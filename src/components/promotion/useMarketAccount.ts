import { useApi } from '@/common/api/endpoint'
import { promotionAccountApi, type MarketAccount } from '@/common/api/promotionAccount'
import { tryDecrypt } from '@/common/cipher'
import { useRecord } from '../useRecord'

/** What the market knows of the user's account: whether he has proved who he is, set a password, bound a card. */
export function useMarketAccount() {
  const api = useApi(promotionAccountApi)
  return useRecord(async () => {
    const reply = await api.queryUserByAccounts()
    return reply.success ? { ...reply, data: tryDecrypt<MarketAccount>(reply.data) ?? null } : reply
  })
}
