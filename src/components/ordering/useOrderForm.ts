import { computed, reactive, watch } from 'vue'
import { hideLoading, onShow, onUnload, showLoading, toast, useKept } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import type { Yuan } from '@/common/api/goods'
import { orderingApi } from '@/common/api/ordering'
import { decimalMath } from '@/common/decimal'
import { takeOrdered } from '@/common/cart/orderedLines'
import { useApp } from '@/common/services'
import type { OrderSkuData, OrderSkuLine } from '@/common/orders/skuData'
import { dropStored, getStored, setStored } from '@/common/stored'
import { validationRules } from '@/common/validationRules'
import { useDeliveryAddress } from '../address/useDeliveryAddress'
import { quantityFault, type Sku } from '../buying/sku'
import { pointAt } from '../forms/pointAt'
import { orderedChannel, vouchersOnly } from '../payment/channels'
import { payBills, unifiedPay } from '../payment/payWays'
import { useOrderOnce, type OrderAttempt } from '../payment/useOrderOnce'
import { usePayment, type PaySheetResult } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { piecesOf } from './amounts'
import { offerAnew } from './offerAnew'
import { orderEnd } from './orderEnd'
import { linesToRemove, orderRequest, sendOrder, type OrderRequest } from './orderRequest'
import { deliveryOf, orderTerms } from './orderTerms'
import { atPresentPrices } from './presentPrices'
import { useOrderPrice } from './useOrderPrice'

export type OrderForm = ReturnType<typeof useOrderForm>

const mostAtOnce = 1_000_000

/** What is asked for, and what is then left to pay. */
interface Wish {
  request: OrderRequest
  due: Yuan
}

interface Ends {
  /** The pay sheet has ended. */
  onResult: (result: PaySheetResult) => void
  /** Nothing is left to pay: it cost nothing, or has been paid elsewhere. */
  onOrdered: (isPaid: boolean) => unknown
}

/**
 * An order that is being confirmed: its goods, where they go, what they cost, and the way to its payment. `query` is
 * that of the page (`OrderTerms` tells what it can say).
 */
export function useOrderForm(handed: OrderSkuData, query: Record<string, string>, ends: Ends) {
  const services = useApp()
  const api = bindApi(orderingApi, services)
  const { ordered, ...chosen } = handed
  /** They stay with the page: another order may be confirmed over it. */
  const goods = useKept<OrderSkuData>('goods', chosen)
  const isOpenedAnew = goods.value === chosen
  goods.value = { ...goods.value }
  const terms = orderTerms(goods.value, query)
  const offers = deliveryOf(goods.value, terms)
  const delivery = useDeliveryAddress(query.address)

  /** 1 the buyer fetches the goods, 2 they are sent. */
  const side = useKept<1 | 2>('side', offers.onlyByShop ? 1 : 2)
  const isPickUp = computed(() => offers.onlyByShop || (offers.pickUp && side.value === 1))
  const remarks = useKept('remarks', '')

  const price = useOrderPrice(goods, terms)

  function changeLine({ goodsid }: OrderSkuLine, change: Partial<OrderSkuLine>) {
    const skuData = goods.value.skuData.map((shop) => ({
      ...shop,
      arr: shop.arr.map((line) => (line.goodsid === goodsid ? { ...line, ...change } : line)),
    }))
    goods.value = { ...goods.value, skuData }
    setStored('skuData', goods.value)
  }
  const setQuantity = (line: OrderSkuLine, skuNum: number) => changeLine(line, { skuNum })
  /** Another specification of the same goods: one piece of it, to begin with. */
  const setSku = (line: OrderSkuLine, { id, name, price, stock, picture }: Sku) =>
    changeLine(line, { goodsid: id, g: name, price, count: stock, img: picture, skuNum: 1 })

  /** The fewest pieces of an order: only franchise stores are held to them. */
  const minimumOf = ({ buyMinQuantity = goods.value.buyMinQuantity }: OrderSkuLine) =>
    (terms.isPurchase && buyMinQuantity) || 1

  async function send({ request }: Wish, onceKey: string) {
    const reply = await sendOrder(api, request, onceKey)
    if (reply?.success && 'createFlashSaleOrder' in request) {
      // Such an order can be paid only after a moment.
      showLoading('订单生成中...')
      await new Promise((done) => setTimeout(done, 800))
      hideLoading()
    }
    return reply
  }
  const order = useOrderOnce(send, {
    earlier: isOpenedAnew ? (ordered as OrderAttempt<Wish> | undefined) : undefined,
  })
  // A browser can lose its history as the page closes, and open this one anew: the goods are not for sale twice.
  watch(
    order.attempt,
    (attempt) => {
      const { skuData } = getStored('skuData') || {}
      // Other goods may have been chosen meanwhile.
      if (JSON.stringify(skuData) === JSON.stringify(goods.value.skuData))
        setStored('skuData', { ...goods.value, ordered: attempt })
    },
    { flush: 'sync' },
  )

  /** What is left to pay: of an order that has been placed, what it was placed for. */
  const due = computed(() => order.wish?.due ?? price.amounts.due)

  /** The order as it stands now, by the channel that will pay it. */
  function compose() {
    const { amounts, coupons, takesCoupons, vouchers } = price
    const { chosen } = vouchers
    const wish = {
      data: goods.value,
      terms,
      address: delivery.address,
      pickUp: isPickUp.value,
      contactOnly: side.value === 1,
      remarks: remarks.value,
      voucher: chosen && { kind: chosen.kind, amount: amounts.byVoucher },
      couponId: takesCoupons && Number(amounts.discount) ? coupons.chosen?.id : undefined,
      due: amounts.due,
    }
    return (channel: number): Wish => ({
      request: orderRequest({ ...wish, paymentChannel: orderedChannel(channel, chosen !== undefined) }),
      due: amounts.due,
    })
  }

  async function place(wish: Wish) {
    const ordered = terms.isFromCart ? linesToRemove(goods.value) : []
    if (terms.isFromCart) setStored('removeIdData', ordered)
    showLoading('请稍等...')
    const ordernum = await order.place(wish).finally(() => {
      hideLoading()
      if (!order.wish) void lookAgain()
    })
    dropStored('removeIdData')
    void takeOrdered(services, terms.isPurchase ? 'purchase' : 'shopping', ordered)
    return ordernum
  }
  onUnload(() => dropStored('removeIdData'))

  /** The order was refused: what it would have taken may be gone, or cost more by now. */
  function lookAgain() {
    void price.renew()
    const unit = terms.isVoucherGoods ? '提货券' : '¥'
    const renew = async () => (goods.value = await atPresentPrices(services, goods.value, terms))
    return offerAnew({ total: () => unit + price.amounts.total, renew, payment, buy: submit })
  }

  /** What is wrong with where it goes. */
  function placeFault() {
    const { address } = delivery
    if (side.value === 1 && !address?.id) return '请选择收货地址'
    if (side.value === 2 && address?.name === '') return '请填写收货姓名'
    if (side.value === 2 && !validationRules.phone.test(address?.phone ?? ''))
      return '收货地址信息异常，请重新选择'
    return undefined
  }

  /** Why else the order cannot be placed as it stands. */
  function fault() {
    for (const line of goods.value.skuData.flatMap(({ arr }) => arr)) {
      const wrong = quantityFault(line.skuNum, line.count, minimumOf(line))
      if (wrong) return wrong
    }
    if (!Number(price.amounts.total)) return '商品价格异常，请重新选择'
    if (terms.isVoucherGoods) return price.vouchers.fault()
    return decimalMath.compare(due.value, mostAtOnce) > 0 ? '单次支付金额已超过限额哦' : undefined
  }

  const payment = usePayment(ends.onResult)
  /** What the sheet shows is what is paid, whatever changes on the page meanwhile. */
  const openPayment = (bill: { ordernum: string } | { place: (channel: number) => Promise<string> }) =>
    payment.open({
      price: due.value,
      orderType: terms.isFirmGood ? 'firmOrder' : 'memberOrder',
      way: (terms.anchorId && !terms.roomNo ? payBills : unifiedPay)({
        isPurchase: terms.isPurchase,
        isNew: !order.wish,
        shopId: goods.value.skuData[0]?.shop_id,
      }),
      onRefused: follow,
      ...bill,
    })

  /** Answers whether everything has come by which an order is judged. */
  async function isKnown() {
    const answers = await Promise.all([price.isKnown(), delivery.isKnown()])
    return !answers.includes(false)
  }

  /** Goes on with what has been asked for already. */
  async function resume(wish: Wish) {
    const { ordernum } = order
    if (!Number(wish.due)) {
      if (!ordernum) await place(wish)
      return finish('下单成功')
    }
    void openPayment(ordernum ? { ordernum } : { place: () => place(wish) })
    return follow()
  }

  /** Meanwhile the order may have been paid elsewhere, or given up: then the page is free for another. */
  async function follow() {
    const end =
      order.ordernum && (await orderEnd(services, order.ordernum, terms.isPurchase ? 'purchase' : 'member'))
    if (!end || payment.busy) return undefined
    payment.close()
    if (end === 'paid') return finish('订单已支付', true)
    order.forget()
    return toast('订单已取消，可重新下单')
  }

  function finish(text: string, isPaid = false) {
    void toast(text)
    // Until the page has changed, a tap orders nothing more.
    return ends.onOrdered(isPaid)
  }

  const submit = useSubmit(async () => {
    if (order.wish) return resume(order.wish)
    const shown = delivery.address
    showLoading('请稍等...')
    if (!(await isKnown().finally(hideLoading))) return toast('订单信息加载失败，请重试')
    const misplaced = placeFault()
    if (misplaced) return pointAt('delivery', misplaced)
    const wrong = fault()
    if (wrong) return toast(wrong)
    if (shown && shown.id !== delivery.address?.id) return toast('收货地址有变化，请确认')
    const wishFor = compose()
    if (Number(due.value)) return void openPayment({ place: (channel) => place(wishFor(channel)) })
    await place(wishFor(vouchersOnly))
    return finish('下单成功')
  })

  const load = useSubmit(async () => {
    const { ordernum } = order
    if (!ordernum) return isKnown()
    // The app was loaded anew while this order was being paid.
    if (!Number(due.value)) return finish('下单成功')
    void openPayment({ ordernum })
    if (payment.inDoubt) await payment.ask()
    return payment.show && follow()
  })

  /** Whoever comes back may have been in his address book, or among his orders. */
  onShow(() => {
    if (payment.show || load.busy) return
    void (order.wish ? follow() : price.renew())
  })

  // Who comes back, such as from signing in, finds what had failed asked for again.
  onShow(() => void (order.wish || isKnown()))

  return reactive({
    data: goods,
    terms,
    offers,
    delivery,
    side,
    isPickUp,
    remarks,
    price,
    due,
    pieces: computed(() => piecesOf(goods.value.skuData)),
    setQuantity,
    setSku,
    minimumOf,
    order,
    payment,
    submit,
    load,
  })
}
