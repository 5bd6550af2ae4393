import { onShow } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { mealAccountApi } from '@/common/api/mealAccount'
import { useRecord } from '../useRecord'

/** New users have no record yet. */
const emptyData = { accountAllAmount: 0, paymentAllAmount: 0, depositAllAmount: 0, paymentAllPoints: 0 }

/** The totals of the user's balances at all restaurants. */
export function useMealSums() {
  const api = useApi(mealAccountApi)
  const sums = useRecord(() => api.mealSums(), { emptyData })
  onShow(sums.load)
  return sums
}
