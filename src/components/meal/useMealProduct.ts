import { useApi } from '@/common/api/endpoint'
import { mealRestaurantsApi } from '@/common/api/mealRestaurants'
import { useRecord } from '../useRecord'

/** The coupons that a restaurant sells. */
export function useMealProduct(shopId: string) {
  const api = useApi(mealRestaurantsApi)
  const product = useRecord(() => api.mealGetProductByShopId({ id: shopId }), { emptyText: '店铺暂无餐券' })
  /** Whether the server has reported that the restaurant sells no coupons. */
  const sellsNone = () => product.failed?.reason === 'missing'
  return { product, sellsNone }
}
