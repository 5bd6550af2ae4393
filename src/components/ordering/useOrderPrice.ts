import { computed, reactive, ref, watch, type Ref } from 'vue'
import { useApi } from '@/common/api/endpoint'
import { orderingApi } from '@/common/api/ordering'
import type { OrderSkuData } from '@/common/orders/skuData'
import { loadOnce } from '@/common/loadOnce'
import { amountsByShop, orderAmounts } from './amounts'
import type { OrderTerms } from './orderTerms'
import { useOrderCoupons } from './useOrderCoupons'
import { useOrderVouchers } from './useOrderVouchers'

/** The price of an order for the current quantities, coupon and voucher. */
export function useOrderPrice(goods: Ref<OrderSkuData>, terms: OrderTerms) {
  const { queryPurchaseDiscount } = useApi(orderingApi)

  /** The discount factor of a franchise store. The price is unknown until it has loaded. */
  const factor = ref(terms.isPurchase && terms.productType === 0 ? undefined : 1)
  const loadFactor = loadOnce(async () => {
    if (factor.value !== undefined) return true
    const reply = await queryPurchaseDiscount()
    if (reply.success) factor.value = Number(reply.data?.discount) || 1
    return reply.success
  })

  const byShop = computed(() => amountsByShop(goods.value.skuData))
  const coupons = useOrderCoupons(byShop, terms)
  const total = computed(() => orderAmounts(goods.value.skuData, { factor: factor.value }).total)
  const vouchers = useOrderVouchers(goods, terms, total)
  /** Goods from an anchor's shelf accept no coupons. */
  const acceptsCoupons = computed(() => !terms.isPurchase && !terms.anchorId && !vouchers.areAccepted)
  watch(
    () => JSON.stringify(byShop.value),
    () => acceptsCoupons.value && void coupons.load(),
    { flush: 'sync' },
  )

  const ensureLoaded = loadOnce(async () => {
    const answers = await Promise.all([loadFactor(), vouchers.ensureLoaded()])
    if (answers.includes(false)) return false
    if (acceptsCoupons.value) void coupons.load()
    return true
  })

  return reactive({
    factor,
    coupons,
    vouchers,
    acceptsCoupons,
    amounts: computed(() =>
      orderAmounts(goods.value.skuData, {
        factor: factor.value,
        coupon: acceptsCoupons.value ? coupons.chosen : undefined,
        voucher: vouchers.chosen?.balance,
      }),
    ),
    /** Resolves to whether everything that determines the price has loaded. Coupons may still be loading. */
    ensureLoaded,
    /** Reloads vouchers and coupons, which another order may have used up. */
    reload() {
      void vouchers.ensureLoaded.renew()
      return ensureLoaded.renew()
    },
  })
}
