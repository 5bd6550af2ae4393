import { useApi } from '@/common/api/endpoint'
import { promotionAccountApi } from '@/common/api/promotionAccount'
import { tryDecrypt } from '@/common/cipher'
import { useApp } from '@/common/services'
import { marketUser } from '@/common/signIn/marketSignIn'
import { useRecord } from '../useRecord'

/** The user's record in the promotion market, with their management password and bank card. New users have an empty one. */
export function useMarketAccount() {
  const api = useApi(promotionAccountApi)
  return useRecord(async () => {
    const reply = await api.findAccount()
    if (!reply.success) return reply
    return { ...reply, data: reply.data ? tryDecrypt(reply.data) : {} }
  })
}

/** The user as the promotion market knows them since they signed in: phone, name, and whether they are verified. */
export function useMarketUser() {
  const services = useApp()
  return useRecord(async () => ({
    success: true,
    code: 200,
    message: '',
    data: await marketUser(services),
  }))
}
