import { afterSalesApi } from '@/common/api/afterSales'
import { useApi } from '@/common/api/endpoint'
import { usePagedList } from '@/components/usePagedList'

/** The user's after-sales cases. The server does not tell which page is the last: one that is not full. */
export function useAfterSales() {
  const api = useApi(afterSalesApi)
  return usePagedList(async ({ pageNum: pageNo, pageSize }) => {
    const reply = await api.listAfterSales({ pageNo, pageSize })
    return { ...reply, data: { list: reply.data ?? [] } }
  })
}
