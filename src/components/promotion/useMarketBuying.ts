import { computed, onMounted, reactive, ref, shallowRef, watch } from 'vue'
import { toast, usePageState } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { promotionMarketApi, type Listing, type MarketGoodsDetail } from '@/common/api/promotionMarket'
import { promotionOrdersApi, type NewPurchase } from '@/common/api/promotionOrders'
import { decimalMath } from '@/common/decimal'
import { responseOf, dataOf, isLoginExpired, withRefusal, ReportedError } from '@/common/reply'
import { useApp } from '@/common/services'
import type { PayChannel } from '../payment/payWays'
import { confirmUnpaid } from '../payment/confirmUnpaid'
import { useOrderOnce } from '../payment/useOrderOnce'
import { usePayment } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { marketCodes } from './channels'
import { marketPay, ready } from './marketPay'
import { moneyCap, moneyCount, unitCap } from './unitCaps'

const orderList = '/pages_promotion/order/list'

export type MarketBuying = ReturnType<typeof useMarketBuying>

export interface MarketOffer {
  goods: Pick<MarketGoodsDetail, 'id' | 'name' | 'shopId' | 'shopLimit' | 'packing'>
  listing: Listing
  /** How many somebody bought of it before who wants the same again. */
  again?: number
}

/** What has been ordered: the request, and the offer as it stood then. */
interface Ordered {
  request: NewPurchase
  offer: MarketOffer
  at: number
}

/** By then the market has made every order that it was asked for. */
const makingTime = 60_000

/**
 * Buys units of a listing: how many, and how they are paid for. What has been ordered is paid, not ordered again, on
 * whichever page and however late; with another quantity it gives way to a new order.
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
  const count = ref(1)
  const caps = new Map<string, number>()

  const order = useOrderOnce<Ordered>(
    async ({ request }, key) => {
      const reply = await responseOf(api.delistingBuying(request, key))
      return reply?.success ? { ...reply, data: { order_num: reply.data } } : reply
    },
    { about: 'market' },
  )
  /** The page that tells of a payment. The app may be loaded anew before it is there. */
  const told = usePageState<string>('told')
  function finish(page: string) {
    told.value = page
    order.forget()
    services.$common.routerJump(page, 'redirectTo')
  }
  const payment = usePayment(({ payt }) => {
    const isStored = payment.chosen?.method === 'balance' || payt === marketCodes.goodsMoney
    finish(isStored ? '/pages_promotion/confirmOrder/success' : orderList)
  })

  const price = computed(() => offer.value?.listing.entrust_price ?? 0)
  const total = computed(() => decimalMath.round(decimalMath.multiply(price.value, count.value)))
  /** What somebody may still buy today, and what is left of the listing. */
  const today = computed(() => Number(offer.value?.listing.max_day_num ?? 0))
  const left = computed(() => Number(offer.value?.listing.total_entrust_amount ?? 0))
  const funds = computed(() => decimalMath.add(money.wallet, money.walletShop))

  function capOf(channel: PayChannel | undefined) {
    if (!channel) return today.value
    if (channel.code === marketCodes.goodsMoney)
      return offer.value?.again ? today.value : moneyCap(funds.value, price.value, today.value)
    if (!caps.has(channel.id)) caps.set(channel.id, unitCap(channel.limit, price.value))
    return Math.min(caps.get(channel.id)!, today.value)
  }
  const cap = computed(() => capOf(payment.chosen))
  const most = computed(() => Math.min(cap.value, left.value))

  /** An order that may exist cannot be changed: first it has to be known what has become of it. */
  const isFixed = computed(() => payment.inDoubt || Boolean(order.wish && !order.ordernum))

  /** The person has said how many he wants: nothing raises that. */
  let isWanted = false
  function setCount(wanted: number) {
    if (isFixed.value || wanted === count.value) return
    isWanted = true
    count.value = wanted
    order.forget()
  }
  watch(total, (sum) => void (payment.show && payment.reprice(sum)))

  const bounds = () => `当笔可买数量为 ${most.value > 0 ? `1 - ${most.value}` : 0}`

  // Goods money buys as much as there is of it; another channel may take less at once.
  watch(
    () => payment.chosen,
    (chosen) => {
      if (!chosen || order.wish) return
      const { again = 1 } = offer.value ?? {}
      const fromMoney = again > 1 ? again : moneyCount(funds.value, price.value, today.value)
      const wanted = chosen.code === marketCodes.goodsMoney && !isWanted ? fromMoney : count.value
      if (isWanted && wanted > most.value) void toast(bounds(), { duration: 2000 })
      count.value = Math.max(1, Math.min(wanted, most.value))
    },
  )

  const isTooMuch = ref(false)
  async function hasRight() {
    const { listing } = offer.value!
    const reply = await responseOf(api.queryRights({ productId: listing.product_id, num: count.value }))
    if (reply?.success) return true
    if (String(reply?.code) === '-20') isTooMuch.value = true
    else if (reply) void toast(reply.message, { duration: 5000 })
    return false
  }

  const place = async (paymentChannel: number) => {
    const { goods, listing } = offer.value!
    const request: NewPurchase = {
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
    }
    try {
      return await order.place({ request, offer: offer.value!, at: Date.now() })
    } catch (error) {
      if (error instanceof ReportedError && error.reply) await readListing(listing)
      throw error
    }
  }
  /** Others buy too: of a listing that was refused there is less now, or nothing. */
  async function readListing({ id, product_id }: Listing) {
    const offers = await dataOf(api.queryEntrustList({ product_id }))
    const listing = offers?.list.find((each) => each.id === id)
    if (listing) offer.value = { ...offer.value!, listing }
    else if (offers) payment.close()
  }

  function refusal({ code, limit }: PayChannel) {
    if (count.value < 1 || count.value > most.value) return bounds()
    if (code === marketCodes.goodsMoney)
      return decimalMath.compare(total.value, funds.value) > 0 ? '货款不足！' : ''
    return limit && decimalMath.compare(total.value, limit) > 0 ? '金额已超出限制金额！' : ''
  }

  const buy = useSubmit(async () => {
    const { chosen } = payment
    const shown = offer.value
    if (!chosen) return toast('请选择支付方式')
    if (!order.wish) {
      const why = refusal(chosen)
      if (why) return toast(why, { duration: 2000 })
      if (!(await hasRight())) return undefined
      // Meanwhile the sheet may have been closed, or show something else.
      if (!payment.show || offer.value !== shown || payment.chosen !== chosen) return undefined
    }
    return payment.pay()
  })

  /** Whether the market takes no more money for an order. It refuses one that it is still making as well. */
  async function isClosed(serialNumber: string) {
    if (!ready.has(serialNumber) && Date.now() - order.wish!.at < makingTime) return false
    const reply = await responseOf(withRefusal(api.queryOrderBySerialNumber({ serialNumber })))
    return reply?.success === false && !isLoginExpired(reply.code)
  }
  /** The next tap orders anew. */
  function beginAnew() {
    order.forget()
    payment.reprice(total.value)
  }
  async function onRefused() {
    const { ordernum } = order
    if (ordernum && !payment.inDoubt && (await isClosed(ordernum))) beginAnew()
  }
  async function giveUp() {
    await payment.disown()
    if (!payment.inDoubt) beginAnew()
  }

  const wayFor = ({ listing, goods }: MarketOffer) =>
    marketPay({ listing, shopId: goods.shopId, money, due: () => total.value })

  /** Reads what has become of the last order. Who has paid it without having heard so is told. */
  async function followLast() {
    const { ordernum, wish } = order
    if (!ordernum || !wish) return
    const state = await wayFor(wish.offer)(services).state(ordernum)
    if (state === 'paid' && payment.isAwaited(ordernum)) finish(orderList)
    else if (state === 'paid' || (await isClosed(ordernum))) order.forget()
  }

  /** Another purchase takes the place of the last order, unless that one's money may be on its way. */
  async function letGoFor({ listing }: MarketOffer) {
    const { ordernum = '', wish } = order
    if (!wish || wish.request.listingOrderId === listing.id) return
    if (!payment.isAwaited(ordernum) || (await confirmUnpaid(wish.request.totalAmount))) order.forget()
  }

  const open = useSubmit(async (wanted: MarketOffer) => {
    if (wanted.goods.shopLimit === 1)
      return toast('该企业今日产品已售罄，您可参与其它企业产品购买', { duration: 2000 })
    const isLast = wanted === order.wish?.offer
    await payment.ended()
    await followLast()
    if (told.value) return
    if (isLast && !order.wish) return toast('订单已关闭，请重新购买')
    await letGoFor(wanted)
    const { wish } = order
    const shown = (offer.value = wish?.offer ?? wanted)
    caps.clear()
    isWanted = false
    count.value = wish?.request.delistingNumber ?? shown.again ?? 1
    const known = await dataOf(api.queryUserWalletShop({ productId: shown.listing.product_id }))
    const { wallet = 0, walletShop = 0 } = known ?? {}
    Object.assign(money, { wallet, walletShop, isKnown: Boolean(known) })
    const { ordernum } = order
    await payment.open({ price: total.value, way: wayFor(shown), place, ordernum, onRefused })
    const first = payment.channels.find(
      (channel) => !channel.open && !channel.refusal && !payment.isTooShort(channel),
    )
    if (first && !payment.chosen) payment.choose(first)
  })

  onMounted(() => {
    if (told.value) finish(told.value)
    else if (order.ordernum && payment.isAwaited(order.ordernum)) void useSubmit(followLast)()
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
    /** "我没有付款": what was ordered last gives way to another order. */
    giveUp,
    open,
    /** Goods that have been ordered and wait for their money: whatever may be bought today, these can be paid. */
    orderedOf: (goodsId: string | number) =>
      String(order.wish?.request.productId) === String(goodsId) ? order.wish!.offer : undefined,
    get busy() {
      return buy.busy || payment.busy
    },
  })
}
