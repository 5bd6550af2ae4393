import { afterSalesApi, type AfterSaleSummary } from '@/common/api/afterSales'
import { useApi } from '@/common/api/endpoint'
import { orderOfCase } from '@/common/orders/replies/cases'
import { usePagedList } from '@/components/usePagedList'

const readCase = (sale: AfterSaleSummary) => ({ ...sale, order: orderOfCase(sale) })

/** The user's after-sales cases with their goods. */
export function useAfterSales() {
  const api = useApi(afterSalesApi)
  return usePagedList(
    async (page) => {
      const reply = await api.listAfterSales(page)
      return reply.success ? { ...reply, data: (reply.data ?? []).map(readCase) } : reply
    },
    { by: 'pageNo', whole: false, id: ({ afterSaleNo }: AfterSaleSummary) => afterSaleNo },
  )
}
