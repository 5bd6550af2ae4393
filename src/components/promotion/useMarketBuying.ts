import { computed, reactive, ref, watch } from 'vue'
import { toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import type { Listing, MarketGoodsDetail } from '@/common/api/promotionMarket'
import { promotionOrdersApi, type NewPurchase } from '@/common/api/promotionOrders'
import { decimalMath } from '@/common/decimal'
import { answerOf, dataOf } from '@/common/reply'
import { useApp } from '@/common/services'
import type { PayChannel } from '../payment/payWays'
import { useOrderOnce } from '../payment/useOrderOnce'
import { usePayment } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { codes } from './channels'
import { marketPay } from './marketPay'
import { moneyCap, unitCap } from './unitCaps'

export type MarketBuying = ReturnType<typeof useMarketBuying>

export interface MarketOffer {
  goods: Pick<MarketGoodsDetail, 'id' | 'name' | 'shopId' | 'shopLimit' | 'packing'>
  listing: Listing
  /** How many somebody bought of it before who wants the same again. */
  again?: number
}

/**
 * Buys units of a listing: how many, and how they are paid for. What has been ordered is paid, not ordered again; with
 * another quantity it gives way to a new order.
 *
 *   const buying = useMarketBuying()
 *   <button @click="buying.open({ goods, listing })">立即购买</button>
 *   <buy-sheet :buying="buying" />
 */
export function useMarketBuying() {
  const api = useApi(promotionOrdersApi)
  const { $common } = useApp()

  const offer = ref<MarketOffer>()
  const money = reactive({ wallet: 0 as Yuan, walletShop: 0 as Yuan })
  const count = ref(1)
  const caps = new Map<string, number>()

  const order = useOrderOnce<NewPurchase>(async (wish, key) => {
    const reply = await answerOf(api.delistingBuying(wish, key))
    return reply?.success ? { ...reply, data: { order_num: reply.data } } : reply
  })
  const payment = usePayment(({ payt }) => {
    const isStored = payment.chosen?.road === 'balance' || payt === codes.goodsMoney
    $common.routerJump(
      isStored ? '/pages_promotion/confirmOrder/success' : '/pages_promotion/order/list',
      'redirectTo',
    )
  })

  const price = computed(() => offer.value?.listing.entrust_price ?? 0)
  const total = computed(() => decimalMath.round(decimalMath.multiply(price.value, count.value)))
  /** What somebody may still buy today, and what is left of the listing. */
  const today = computed(() => Number(offer.value?.listing.max_day_num ?? 0))
  const left = computed(() => Number(offer.value?.listing.total_entrust_amount ?? 0))

  function capOf(channel: PayChannel | undefined) {
    if (!channel) return today.value
    if (channel.code === codes.goodsMoney)
      return offer.value?.again
        ? today.value
        : moneyCap(decimalMath.add(money.wallet, money.walletShop), price.value, today.value)
    if (!caps.has(channel.id)) caps.set(channel.id, unitCap(channel.limit, price.value))
    return Math.min(caps.get(channel.id)!, today.value)
  }
  const cap = computed(() => capOf(payment.chosen))
  const most = computed(() => Math.min(cap.value, left.value))

  /** An order that may exist cannot be changed: first it has to be known what has become of it. */
  const isFixed = computed(() => payment.inDoubt || Boolean(order.wish && !order.ordernum))

  function setCount(wanted: number) {
    if (isFixed.value || wanted === count.value) return
    count.value = wanted
    if (order.ordernum) order.forget()
  }
  watch(total, (sum) => void (payment.show && payment.reprice(sum)))

  // Another channel may take less at once.
  watch(
    () => payment.chosen,
    (chosen) => chosen && setCount(Math.max(1, Math.min(count.value, most.value))),
  )

  const isTooMuch = ref(false)
  async function hasRight() {
    const { listing } = offer.value!
    const reply = await answerOf(api.queryRights({ productId: listing.product_id, num: count.value }))
    if (reply?.success) return true
    if (String(reply?.code) === '-20') isTooMuch.value = true
    else if (reply) void toast(reply.message, { duration: 5000 })
    return false
  }

  const place = async (paymentChannel: number) => {
    const { goods, listing } = offer.value!
    return order.place({
      listingOrderId: listing.id,
      listingUserId: listing.user_id,
      productId: listing.product_id,
      productName: goods.name,
      delistingNumber: count.value,
      unitPrice: listing.entrust_price,
      totalAmount: Number(total.value),
      delistingStatus: 1,
      paymentChannel,
      payTypeId: payment.chosen!.id,
      channelStatus: 1,
    })
  }

  function refusal({ code, limit }: PayChannel) {
    if (count.value > cap.value) return `当前单笔最多购买数量为：${cap.value}`
    if (count.value < 1) return '请选择购买数量'
    if (code === codes.goodsMoney)
      return decimalMath.compare(total.value, decimalMath.add(money.wallet, money.walletShop)) > 0
        ? '货款不足！'
        : ''
    return limit && decimalMath.compare(total.value, limit) > 0 ? '金额已超出限制金额！' : ''
  }

  const buy = useSubmit(async () => {
    const { chosen } = payment
    if (!chosen) return toast('请选择支付方式')
    if (!order.wish) {
      const why = refusal(chosen)
      if (why) return toast(why, { duration: 2000 })
      if (!(await hasRight())) return undefined
    }
    return payment.pay()
  })

  /** The server takes no money for the order any more: the next tap begins anew. */
  function giveUp() {
    if (payment.inDoubt) return
    order.forget()
    payment.close()
  }

  const open = useSubmit(async (wanted: MarketOffer) => {
    if (wanted.goods.shopLimit === 1)
      return toast('该企业今日产品已售罄，您可参与其它企业产品购买', { duration: 2000 })
    const isSame = order.wish?.listingOrderId === wanted.listing.id
    if (order.wish && !isSame && !isFixed.value) order.forget()
    offer.value = wanted
    caps.clear()
    count.value = isSame ? order.wish!.delistingNumber : (wanted.again ?? 1)
    const known = await dataOf(api.queryUserWalletShop({ productId: wanted.listing.product_id }))
    Object.assign(money, { wallet: known?.wallet ?? 0, walletShop: known?.walletShop ?? 0 })
    const way = marketPay({
      listing: wanted.listing,
      shopId: wanted.goods.shopId,
      money,
      due: () => total.value,
    })
    await payment.open({ price: total.value, way, place, onRefused: giveUp })
    const first = payment.channels.find((channel) => !channel.open && !payment.isTooShort(channel))
    if (first && !payment.chosen) payment.choose(first)
  })

  return reactive({
    payment,
    offer,
    count,
    total,
    today,
    cap,
    most,
    isFixed,
    isTooMuch,
    closeNotice: () => void (isTooMuch.value = false),
    setCount,
    buy,
    open,
    get busy() {
      return buy.busy || payment.busy
    },
  })
}
