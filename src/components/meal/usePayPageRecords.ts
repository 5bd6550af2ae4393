import { onLoad, usePage } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import type { MealOrderType } from '@/common/api/mealOrders'
import { mealRestaurantsApi, type MealRates, type Restaurant } from '@/common/api/mealRestaurants'
import { mealTypes } from '@/common/meals/kinds'
import { readRecord } from '@/common/readRecord'
import { useRecord, type PageRecord } from '../useRecord'
import { useMealProduct } from './useMealProduct'

/** The data of a page that pays at a restaurant: the restaurant, its coupons, and how many coupons a deposit earns. */
export function usePayPageRecords(type: MealOrderType) {
  const api = useApi(mealRestaurantsApi)
  const { query } = usePage()
  const { shopId = shopIdOf(query.shopData) } = query

  const shop = useRecord(() => api.mealQueryShop({ id: shopId }))
  const rates = useRecord(() => api.mealRates(), { emptyData: {} })
  const { product } = useMealProduct(shopId)
  const required = type === mealTypes.bill ? [shop, product] : [shop, product, rates]
  /** Bills and deposits can be paid without coupons, which the restaurant may not sell. */
  const isOptional = (record: PageRecord) =>
    record === product &&
    type !== mealTypes.coupons &&
    ['missing', 'refused'].includes(record.failed?.reason ?? '')
  onLoad((_, handed) => {
    const handedRecords = handed as { shop?: Restaurant; rates?: MealRates } | undefined
    shop.data = handedRecords?.shop
    rates.data = handedRecords?.rates
    for (const record of required) if (!record.data) void record.load()
  })

  return {
    shopId,
    shop,
    rates,
    product,
    /** The first record that is required and has not loaded. */
    get missing() {
      return required.find((record) => !record.data && !isOptional(record))
    },
  }
}

/** Older links contain the whole restaurant as JSON. */
const shopIdOf = (shopData?: string) => String(readRecord<{ shopId?: unknown }>(shopData)?.shopId ?? '')
