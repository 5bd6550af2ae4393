import { computed, onMounted, reactive, ref, shallowRef, watch } from 'vue'
import { toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { promotionMarketApi, type Listing, type MarketGoodsDetail } from '@/common/api/promotionMarket'
import { promotionOrdersApi, type NewPurchase } from '@/common/api/promotionOrders'
import { decimalMath } from '@/common/decimal'
import { dataOf, responseOf, resultOf } from '@/common/reply'
import { useApp } from '@/common/services'
import { useOrderPayment } from '../payment/useOrderPayment'
import { useSubmit } from '../useSubmit'
import { marketCodes } from './channels'
import { marketPay } from './marketPay'
import { usePurchaseCount } from './usePurchaseCount'

export type MarketBuying = ReturnType<typeof useMarketBuying>

export interface MarketOffer {
  goods: Pick<MarketGoodsDetail, 'id' | 'name' | 'shopId' | 'shopLimit' | 'packing'>
  listing: Listing
  /** How many units the buyer bought before, when they buy the same again. */
  again?: number
}

/** An order, and the offer as it stood when the order was placed. */
interface MarketOrder {
  request: NewPurchase
  offer: MarketOffer
  at: number
}

/**
 * Buys units of a listing: how many, and by which channel. An order is paid, not placed again, on whichever page and
 * however late; with another quantity it gives way to a new one.
 *
 *   const buying = useMarketBuying()
 *   <button @click="buying.open({ goods, listing })">立即购买</button>
 *   <buy-sheet :buying="buying" />
 */
export function useMarketBuying() {
  const services = useApp()
  const api = useApi({ ...promotionOrdersApi, ...promotionMarketApi })

  const offer = shallowRef<MarketOffer>()
  const money = reactive({ wallet: 0 as Yuan, walletShop: 0 as Yuan, isKnown: false })
  const units = usePurchaseCount({
    listing: computed(() => offer.value?.listing),
    again: computed(() => offer.value?.again),
    funds: computed(() => decimalMath.add(money.wallet, money.walletShop)),
    channel: () => payment.chosen,
  })

  const order = useOrderPayment<MarketOrder>({
    about: 'market',
    async send({ request }, key) {
      const reply = await responseOf(api.delistingBuying(request, key))
      return reply?.success ? { ...reply, data: { order_num: reply.data } } : reply
    },
    draft: () => ({ price: units.total.value, inputFor }),
    priceOf: ({ request }) => request.totalAmount,
    way(ordered) {
      const { listing, goods } = ordered?.offer ?? offer.value!
      const due = () => units.total.value
      return marketPay({ listing, shopId: goods.shopId, money, due, orderedAt: ordered?.at })
    },
    onResult({ payt }) {
      const isStored = payment.chosen?.method === 'balance' || payt === marketCodes.goodsMoney
      const page = isStored ? '/pages_promotion/confirmOrder/success' : '/pages_promotion/order/list'
      services.$common.routerJump(page, 'redirectTo')
    },
    onNotPlaced: refreshListing,
    // The sheet stays open for a new order.
    onClosed: (): void => payment.reprice(units.total.value),
  })
  const { payment } = order

  /** The order as it stands now: the sheet lets the buyer change the quantity until they pay. */
  function inputFor(paymentChannel: number): MarketOrder {
    const { goods, listing } = offer.value!
    const request: NewPurchase = {
      listingOrderId: listing.id,
      listingUserId: listing.user_id,
      productId: listing.product_id,
      productName: goods.name,
      delistingNumber: units.count.value,
      unitPrice: listing.entrust_price,
      totalAmount: Number(units.total.value),
      delistingStatus: 1,
      paymentChannel,
      payTypeId: payment.chosen!.id,
      channelStatus: 1,
    }
    return { request, offer: offer.value!, at: Date.now() }
  }

  /** After a refusal: other buyers may have taken units of the listing, or all of them. */
  async function refreshListing() {
    const { id, product_id } = offer.value!.listing
    const listings = (await dataOf(api.queryEntrustList({ product_id })))?.list
    const listing = listings?.find((each) => each.id === id)
    if (listing) offer.value = { ...offer.value!, listing }
    else if (listings) payment.close()
  }

  /** An order that may exist cannot be changed until its state is known. */
  const isFixed = computed(() => order.isPending || (order.input !== undefined && !order.ordernum))

  function setCount(wanted: number) {
    if (isFixed.value || wanted === units.count.value) return
    units.set(wanted)
    order.forget()
  }
  watch(units.total, (total) => void (payment.show && payment.reprice(total)))
  watch(
    () => payment.chosen,
    (chosen) => {
      const message = chosen && !order.input && units.fit(chosen)
      if (message) void toast(message, { duration: 2000 })
    },
  )

  const isTooMuch = ref(false)
  /** Whether the buyer may buy so many units today. */
  async function isAllowed() {
    const { listing } = offer.value!
    const reply = await responseOf(api.queryRights({ productId: listing.product_id, num: units.count.value }))
    if (reply?.success) return true
    if (String(reply?.code) === '-20') isTooMuch.value = true
    else if (reply) void toast(reply.message, { duration: 5000 })
    return false
  }

  const buy = useSubmit(async () => {
    const { chosen } = payment
    const shown = offer.value
    if (!chosen) return toast('请选择支付方式')
    if (!order.input) {
      const fault = units.fault(chosen)
      if (fault) return toast(fault, { duration: 2000 })
      if (!(await isAllowed())) return undefined
      // Meanwhile the sheet may have been closed, or show something else.
      if (!payment.show || offer.value !== shown || payment.chosen !== chosen) return undefined
    }
    return payment.pay()
  })

  /** "我没有付款": the order gives way to a new one. */
  const giveUp = useSubmit(async () => {
    await order.giveUp({ isUnpaid: true })
    if (!order.input) payment.reprice(units.total.value)
  })

  const open = useSubmit(async (wanted: MarketOffer) => {
    if (wanted.goods.shopLimit === 1)
      return toast('该企业今日产品已售罄，您可参与其它企业产品购买', { duration: 2000 })
    const isResumed = wanted === order.input?.offer
    await payment.ended()
    await order.follow()
    if (order.isPaid) return undefined
    if (isResumed && !order.input) return toast('订单已关闭，请重新购买')
    if (order.input && order.input.request.listingOrderId !== wanted.listing.id) await order.giveUp()
    return openSheet(order.input?.offer ?? wanted)
  })

  async function openSheet(shown: MarketOffer) {
    offer.value = shown
    units.start(order.input?.request.delistingNumber ?? shown.again ?? 1)
    const { reply } = await resultOf(api.queryUserWalletShop({ productId: shown.listing.product_id }))
    const { wallet = 0, walletShop = 0 } = reply?.data ?? {}
    Object.assign(money, { wallet, walletShop, isKnown: Boolean(reply) })
    await order.open()
    const first = payment.channels.find(
      (channel) => !channel.open && !channel.refusal && !payment.isTooShort(channel),
    )
    if (first && !payment.chosen) payment.choose(first)
  }

  onMounted(() => void (order.isPending && order.follow()))

  return reactive({
    payment,
    offer,
    count: units.count,
    total: units.total,
    today: units.today,
    cap: units.cap,
    most: units.most,
    isFixed,
    isTooMuch,
    closeNotice: () => void (isTooMuch.value = false),
    setCount,
    buy,
    giveUp,
    open,
    /** Goods that were ordered and are still to be paid: the limits of today do not apply to them. */
    orderedOf: (goodsId: string | number) =>
      String(order.input?.request.productId) === String(goodsId) ? order.input!.offer : undefined,
    get busy() {
      return buy.busy || payment.busy
    },
  })
}
