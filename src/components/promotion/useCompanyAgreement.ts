import { useApi } from '@/common/api/endpoint'
import { promotionMarketApi } from '@/common/api/promotionMarket'
import { useRecord } from '../useRecord'

/** The agreement that a buyer signs before buying from an enterprise, as HTML with the enterprise's name. */
export function useCompanyAgreement(shopName: () => string) {
  const api = useApi(promotionMarketApi)
  return useRecord(async () => {
    const reply = await api.queryCompanyAgreement()
    if (!reply.success || !reply.data) return { ...reply, data: null }
    // Escapes the name, because it is inserted into HTML.
    const name = document.createElement('p')
    name.textContent = shopName()
    return { ...reply, data: reply.data.content.replace('**', () => name.innerHTML) }
  })
}

export const agreementTitle = (shopName: string) => `AI${shopName}智能市场推广员申请协议`
