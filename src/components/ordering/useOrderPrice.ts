import { computed, reactive, ref, watch, type Ref } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { orderingApi } from '@/common/api/ordering'
import type { OrderSkuData } from '@/common/orders/skuData'
import { loadOnce } from '@/common/loadOnce'
import { amountsByShop, orderAmounts } from './amounts'
import type { OrderTerms } from './orderTerms'
import { useOrderCoupons } from './useOrderCoupons'
import { useOrderVouchers } from './useOrderVouchers'

/** What an order costs, by the quantities, the coupon and the voucher of the moment. */
export function useOrderPrice(goods: Ref<OrderSkuData>, terms: OrderTerms) {
  const { queryPurchaseDiscount } = useApi(orderingApi)

  /** A franchise store's discount. Until it is known, nobody knows the price. */
  const factor = ref(terms.isPurchase && terms.productType === 0 ? undefined : 1)
  const knowsFactor = loadOnce(async () => {
    if (factor.value !== undefined) return true
    const reply = await queryPurchaseDiscount()
    if (reply.success) factor.value = Number(reply.data?.discount) || 1
    return reply.success
  })

  const byShop = computed(() => amountsByShop(goods.value.skuData))
  const coupons = useOrderCoupons(byShop, terms)
  const total = computed(() => orderAmounts(goods.value.skuData, { factor: factor.value }).total)
  const vouchers = useOrderVouchers(goods, terms, total)
  /** An anchor's goods are ordered without them. */
  const takesCoupons = computed(() => !terms.isPurchase && !terms.anchorId && !vouchers.areTaken)
  watch(
    () => JSON.stringify(byShop.value),
    () => takesCoupons.value && void coupons.load(),
  )

  const isKnown = loadOnce(async () => {
    const answers = await Promise.all([knowsFactor(), vouchers.isKnown()])
    if (answers.includes(false)) return false
    if (takesCoupons.value) void coupons.load()
    return true
  })

  return reactive({
    factor,
    coupons,
    vouchers,
    takesCoupons,
    amounts: computed(() =>
      orderAmounts(goods.value.skuData, {
        factor: factor.value,
        coupon: takesCoupons.value ? coupons.chosen : undefined,
        voucher: vouchers.chosen?.balance,
      }),
    ),
    /** Answers whether everything is known that makes the price; coupons may still come. */
    isKnown,
    /** Another order may have used up vouchers and coupons meanwhile. */
    renew() {
      void vouchers.isKnown.renew()
      return isKnown.renew()
    },
  })
}
