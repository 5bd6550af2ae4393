import { computed, reactive, ref, watch } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { orderingApi } from '@/common/api/ordering'
import type { OrderSkuData } from '@/common/skuData'
import { useSubmit } from '../useSubmit'
import { amountsByShop, orderAmounts } from './amounts'
import type { OrderTerms } from './orderTerms'
import { useOrderCoupons } from './useOrderCoupons'
import { useOrderVouchers } from './useOrderVouchers'

/** What an order costs, by the quantities, the coupon and the voucher of the moment. */
export function useOrderPrice(data: OrderSkuData, terms: OrderTerms) {
  const { queryPurchaseDiscount } = useApi(orderingApi)

  /** A franchise store's discount. Until it is known, nobody knows the price. */
  const factor = ref(terms.isPurchase && terms.productType === 0 ? undefined : 1)
  const loadFactor = useSubmit(async () => {
    const reply = await queryPurchaseDiscount()
    if (reply.success) factor.value = Number(reply.data?.discount) || 1
  })

  const byShop = computed(() => amountsByShop(data.skuData))
  const coupons = useOrderCoupons(byShop, terms)
  const total = computed(() => orderAmounts(data.skuData, { factor: factor.value }).total)
  const vouchers = useOrderVouchers(data, terms, total)
  /** An anchor's goods are ordered without them. */
  const takesCoupons = computed(() => !terms.isPurchase && !terms.anchorId && !vouchers.areTaken)
  watch(
    () => JSON.stringify(byShop.value),
    () => takesCoupons.value && void coupons.load(),
  )

  return reactive({
    factor,
    coupons,
    vouchers,
    takesCoupons,
    amounts: computed(() =>
      orderAmounts(data.skuData, {
        factor: factor.value,
        coupon: takesCoupons.value ? coupons.chosen : undefined,
        voucher: vouchers.chosen?.balance,
      }),
    ),
    async load() {
      if (factor.value === undefined) void loadFactor()
      await vouchers.load()
      if (takesCoupons.value) await coupons.load()
    },
    /** Answers whether the price is known, asking again where it is not. */
    async isKnown() {
      if (factor.value === undefined) await loadFactor()
      return factor.value !== undefined
    },
  })
}
