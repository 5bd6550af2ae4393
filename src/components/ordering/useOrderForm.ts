import { computed, reactive, ref, watch } from 'vue'
import { hideLoading, onUnload, showLoading, toast } from '@/kit'
import { cartApi } from '@/common/api/cart'
import { bindApi } from '@/common/api/endpoint'
import { orderingApi } from '@/common/api/ordering'
import { renewCartBadge } from '@/common/cartBadge'
import { decimalMath } from '@/common/decimal'
import { useApp } from '@/common/services'
import type { OrderSkuData, OrderSkuLine } from '@/common/skuData'
import { dropStored, getStored, setStored } from '@/common/stored'
import { useDeliveryAddress } from '../address/useDeliveryAddress'
import { quantityFault } from '../buying/sku'
import { orderedChannel, vouchersOnly } from '../payment/channels'
import { payBills, unifiedPay } from '../payment/payWays'
import { useOrderOnce } from '../payment/useOrderOnce'
import { usePayment, type PaySheetResult } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { amountsByShop, orderAmounts, piecesOf } from './amounts'
import { linesToRemove, orderRequest, sendOrder, type OrderRequest } from './orderRequest'
import { deliveryOf, orderTerms } from './orderTerms'
import { useOrderCoupons } from './useOrderCoupons'
import { useOrderVouchers } from './useOrderVouchers'

export type OrderForm = ReturnType<typeof useOrderForm>

const mostAtOnce = 1_000_000
const phonePattern = /^1[2-9]\d{9}$/

interface Ends {
  /** The pay sheet has ended. */
  onResult: (result: PaySheetResult) => void
  /** Vouchers and coupons have paid for everything. */
  onOrdered: () => Promise<unknown> | void
}

/**
 * An order that is being confirmed: its goods, where they go, what they cost, and the way to its payment. `query` is
 * that of the page (`OrderTerms` tells what it can say).
 */
export function useOrderForm(handed: OrderSkuData, query: Record<string, string>, ends: Ends) {
  const services = useApp()
  const api = bindApi(orderingApi, services)
  const data = reactive(handed)
  const terms = orderTerms(data, query)
  const offers = deliveryOf(data)
  const delivery = useDeliveryAddress()

  /** 1 the buyer fetches the goods, 2 they are sent. */
  const side = ref<1 | 2>(offers.onlyByShop ? 1 : 2)
  const remarks = ref('')

  /** A franchise store's discount. Until it is known, nobody knows the price. */
  const hasFactor = terms.isPurchase && terms.productType === 0
  const factor = ref(hasFactor ? undefined : 1)
  const loadFactor = useSubmit(async () => {
    const reply = await api.queryPurchaseDiscount()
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
  const amounts = computed(() =>
    orderAmounts(data.skuData, {
      factor: factor.value,
      coupon: takesCoupons.value ? coupons.chosen : undefined,
      voucher: vouchers.chosen?.balance,
    }),
  )

  function setQuantity({ goodsid }: OrderSkuLine, quantity: number) {
    for (const line of data.skuData.flatMap(({ arr }) => arr))
      if (line.goodsid === goodsid) line.skuNum = quantity
    vouchers.drop()
    setStored('skuData', data)
  }

  const order = useOrderOnce(async ({ request }: { request: OrderRequest; due: string }, onceKey) => {
    const reply = await sendOrder(api, request, onceKey)
    if (reply?.success && 'createFlashSaleOrder' in request) {
      // Such an order can be paid only after a moment.
      showLoading('订单生成中...')
      await new Promise((done) => setTimeout(done, 800))
      hideLoading()
    }
    return reply
  })

  /** What is left to pay: of an order that has been placed, what it was placed for. */
  const due = computed(() => order.wish?.due ?? amounts.value.due)

  async function place(paymentChannel: number) {
    const { chosen } = vouchers
    const bought = terms.isFromCart && getStored('removeIdData')
    const request = orderRequest({
      data,
      terms,
      address: delivery.address,
      pickUp: isPickUp.value,
      contactOnly: side.value === 1,
      remarks: remarks.value,
      voucher: chosen && { kind: chosen.kind, amount: amounts.value.byVoucher },
      couponId: takesCoupons.value ? coupons.chosen?.id : undefined,
      paymentChannel: orderedChannel(paymentChannel, chosen !== undefined),
    })
    showLoading('请稍等...')
    const ordernum = await order.place({ request, due: due.value }).finally(hideLoading)
    if (bought) void emptyCart(JSON.stringify(bought))
    return ordernum
  }

  async function emptyCart(repositoryInfo: string) {
    dropStored('removeIdData')
    const { userId = '' } = getStored('userInfo') || {}
    await bindApi(cartApi, services).removeCartGoods({ repositoryInfo, userId })
    await renewCartBadge(services)
  }
  onUnload(() => dropStored('removeIdData'))

  const isPickUp = computed(() => offers.onlyByShop || (offers.pickUp && side.value === 1))

  /** Why the order cannot be placed as it stands. */
  function fault() {
    const { address } = delivery
    if (side.value === 1 && !address?.id) return '请选择收货地址'
    if (side.value === 2 && address?.name === '') return '请填写收货姓名'
    if (side.value === 2 && !phonePattern.test(address?.phone ?? '')) return '收货地址信息异常，请重新选择'
    for (const { skuNum, count } of data.skuData.flatMap(({ arr }) => arr)) {
      const wrong = quantityFault(skuNum, count)
      if (wrong) return wrong
    }
    if (terms.isVoucherGoods) return vouchers.fault()
    return decimalMath.compare(due.value, mostAtOnce) > 0 ? '单次支付金额已超过限额哦' : undefined
  }

  const payment = usePayment(ends.onResult)
  const openPayment = () =>
    payment.open({
      price: due.value,
      orderType: terms.isFirmGood ? 'firmOrder' : 'memberOrder',
      way: (terms.anchorId ? payBills : unifiedPay)({
        isPurchase: terms.isPurchase,
        shopId: data.skuData[0]?.shop_id,
      }),
      ...(order.ordernum ? { ordernum: order.ordernum } : { place }),
    })

  /** Why the order cannot be placed now; nothing when all is well. */
  async function refusal() {
    if (factor.value === undefined) await loadFactor()
    return factor.value === undefined ? '价格加载失败，请重试' : fault()
  }

  const submit = useSubmit(async () => {
    if (!order.wish) {
      const wrong = await refusal()
      if (wrong) return toast(wrong)
      if (terms.isFromCart) setStored('removeIdData', linesToRemove(data))
    }
    if (Number(due.value) > 0) return openPayment()

    await place(vouchersOnly)
    void toast('下单成功')
    // Until the page has changed, a tap orders nothing more.
    return ends.onOrdered()
  })

  const load = useSubmit(async () => {
    if (order.ordernum) {
      // The app was loaded anew while this order was being paid.
      void openPayment()
      return payment.ask()
    }
    if (hasFactor) void loadFactor()
    await vouchers.load()
    if (takesCoupons.value) await coupons.load()
    return undefined
  })

  return reactive({
    data,
    terms,
    offers,
    delivery,
    side,
    isPickUp,
    remarks,
    vouchers,
    coupons,
    takesCoupons,
    factor,
    amounts,
    due,
    pieces: computed(() => piecesOf(data.skuData)),
    setQuantity,
    order,
    payment,
    submit,
    load,
  })
}
