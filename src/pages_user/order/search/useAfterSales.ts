import { afterSalesApi } from '@/common/api/afterSales'
import { useApi } from '@/common/api/endpoint'
import { usePagedList } from '@/components/usePagedList'

/** The user's after-sales cases. */
export function useAfterSales() {
  const api = useApi(afterSalesApi)
  return usePagedList(api.listAfterSales, { by: 'pageNo', whole: false })
}
