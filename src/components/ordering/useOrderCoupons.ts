import { reactive, type Ref } from 'vue'
import { toast, usePageState } from '@/kit'
import { couponsApi, type ShopCoupon, type ShopCouponGroup } from '@/common/api/coupons'
import { useApi } from '@/common/api/endpoint'
import { resultOf } from '@/common/reply'
import type { amountsByShop } from './amounts'

type CouponState = 'AVAILABLE' | 'UNAVAILABLE'

export type OrderCoupons = ReturnType<typeof useOrderCoupons>

/** The coupons that an order can use. Reload them whenever the order's amounts change. */
export function useOrderCoupons(
  amounts: Ref<ReturnType<typeof amountsByShop>>,
  { isFlashSale }: { isFlashSale: boolean },
) {
  const { listOrderCoupons } = useApi(couponsApi)
  let run = 0
  let latest: Promise<unknown> = Promise.resolve()

  const coupons = reactive({
    /** Grouped by shop; `undefined` until loaded. */
    usable: undefined as ShopCouponGroup[] | undefined,
    unusable: undefined as ShopCouponGroup[] | undefined,
    chosen: usePageState<ShopCoupon>('coupon'),
    /** A second tap on a coupon deselects it. */
    choose(coupon: ShopCoupon) {
      coupons.chosen = coupons.chosen?.id === coupon.id ? undefined : coupon
    },
    load: () => (latest = loadUsable()),
    /** Resolves once the coupons for the current amounts have loaded. */
    async settled() {
      for (let awaited; awaited !== latest;) await (awaited = latest)
    },
    async loadUnusable() {
      const currentRun = run
      const unusable = await request('UNAVAILABLE')
      if (currentRun === run && unusable) coupons.unusable = unusable
    },
  })

  async function loadUsable() {
    const currentRun = ++run
    const usable = await request('AVAILABLE')
    if (currentRun !== run || !usable) return
    coupons.usable = usable
    const all = usable.flatMap((group) => group.coupons ?? [])
    coupons.chosen = all.find(({ id }) => id === coupons.chosen?.id)
  }

  async function request(couponQueryType: CouponState) {
    const purchaseType = isFlashSale ? 'FLASH_SALE_PRODUCT' : 'REGULAR_PRODUCT'
    const { reply, failure } = await resultOf(
      listOrderCoupons({ storeCoupons: amounts.value, couponQueryType, purchaseType }),
    )
    if (reply) return reply.data ?? []
    return void toast(failure.message)
  }

  return coupons
}
