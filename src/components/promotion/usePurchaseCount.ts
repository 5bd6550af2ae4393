import { computed, ref, type Ref } from 'vue'
import type { Listing } from '@/common/api/promotionMarket'
import { decimalMath } from '@/common/decimal'
import type { PayChannel } from '../payment/paymentProviders'
import { marketCodes } from './channels'
import { moneyCap, moneyCount, unitCap } from './unitCaps'

interface Options {
  listing: Ref<Listing | undefined>
  /** Units that the buyer can still buy today. */
  today: Ref<number>
  /** Number of units of the previous purchase, when the buyer repeats it. */
  previousCount: Ref<number | undefined>
  channel: () => PayChannel | undefined
}

export type PurchaseCount = ReturnType<typeof usePurchaseCount>

/** The number of units to buy, their total price, and the maximum for the selected channel. */
export function usePurchaseCount({ listing, today, previousCount, channel }: Options) {
  const count = ref(1)
  /** The buyer has set the number, so it is no longer raised automatically. */
  let isSet = false
  /** Channel maximums are partly random, so they are drawn once per purchase. */
  const caps = new Map<string, number>()

  const price = computed(() => listing.value?.entrust_price ?? 0)
  const total = computed(() => decimalMath.round(decimalMath.multiply(price.value, count.value)))
  /** Units left in the listing. Without the number, the market checks it when the order is placed. */
  const left = computed(() => listing.value?.total_entrust_amount ?? Infinity)

  function capOf(chosen: PayChannel | undefined) {
    if (!chosen) return today.value
    if (chosen.code === marketCodes.goodsMoney)
      return previousCount.value ? today.value : moneyCap(chosen.available ?? 0, price.value, today.value)
    if (!caps.has(chosen.id)) caps.set(chosen.id, unitCap(chosen.limit, price.value))
    return Math.min(caps.get(chosen.id)!, today.value)
  }
  const cap = computed(() => capOf(channel()))
  const max = computed(() => Math.min(cap.value, left.value))
  const range = () => `当笔可买数量为 ${max.value > 0 ? `1 - ${max.value}` : 0}`

  return {
    count,
    total,
    today,
    cap,
    max,
    start(units: number) {
      caps.clear()
      isSet = false
      count.value = units
    },
    set(units: number) {
      isSet = true
      count.value = units
    },
    /**
     * Adapts the number to the selected channel: as many units as the goods money covers, or at most the channel's
     * maximum. Returns a message when a number set by the buyer was too high.
     */
    adjustTo({ code, available = 0 }: PayChannel) {
      const byFunds =
        (previousCount.value ?? 1) > 1
          ? previousCount.value!
          : moneyCount(available, price.value, today.value)
      const units = code === marketCodes.goodsMoney && !isSet ? byFunds : count.value
      const message = isSet && units > max.value ? range() : undefined
      count.value = Math.max(1, Math.min(units, max.value))
      return message
    },
    /** Why this number of units cannot be paid by the channel. */
    fault({ code, limit, available = 0 }: PayChannel) {
      if (count.value < 1 || count.value > max.value) return range()
      if (code === marketCodes.goodsMoney)
        return decimalMath.compare(total.value, available) > 0 ? '货款不足！' : undefined
      return limit && decimalMath.compare(total.value, limit) > 0 ? '金额已超出限制金额！' : undefined
    },
  }
}
