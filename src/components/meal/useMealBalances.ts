import { computed, watch } from 'vue'
import { onReachBottom, onShow } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { mealAccountApi } from '@/common/api/mealAccount'
import { usePagedList } from '../usePagedList'

/** Where the user has earned money, or stored some: the server lists both together. */
export function useMealBalances(kind: 'paymentAmount' | 'depositAmount') {
  const api = useApi(mealAccountApi)
  const shops = usePagedList((page) => api.listMealBalances(page), { by: 'pageNo' })
  onShow(() => void shops.refresh())
  onReachBottom(shops.next)

  const list = computed(() => ({ ...shops, rows: shops.rows.filter((shop) => Number(shop[kind])) }))
  // A whole page may be of the other kind: nobody can scroll on from there.
  watch(
    () => shops.rows.length > 0 && !list.value.rows.length && !shops.loading,
    (isBare) => isBare && shops.next(),
  )
  return list
}
