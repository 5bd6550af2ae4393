import { useApi } from '@/common/api/endpoint'
import { promotionMarketApi } from '@/common/api/promotionMarket'
import { useRecord } from '../useRecord'

/** What somebody signs before he buys of an enterprise: HTML with its name. */
export function useCompanyAgreement(shopName: () => string) {
  const api = useApi(promotionMarketApi)
  return useRecord(async () => {
    const reply = await api.queryCompanyAgreement()
    if (!reply.success) return reply
    // The name is a text, whatever stands in it.
    const name = document.createElement('p')
    name.textContent = shopName()
    return { ...reply, data: reply.data.content.replace('**', () => name.innerHTML) }
  })
}

export const agreementTitle = (shopName: string) => `AI${shopName}智能市场推广员申请协议`
