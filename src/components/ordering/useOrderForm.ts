import { computed, reactive } from 'vue'
import { hideLoading, onShow, onUnload, showLoading, toast, useKept } from '@/kit'
import type { AddressRecord } from '@/common/api/address'
import { cartApi } from '@/common/api/cart'
import { bindApi } from '@/common/api/endpoint'
import { orderingApi } from '@/common/api/ordering'
import { renewCartBadge } from '@/common/cartBadge'
import { decimalMath } from '@/common/decimal'
import { handedRecord } from '@/common/handed'
import { useApp } from '@/common/services'
import type { OrderSkuData, OrderSkuLine } from '@/common/skuData'
import { dropStored, getStored, setStored } from '@/common/stored'
import { validationRules } from '@/common/validationRules'
import { useDeliveryAddress } from '../address/useDeliveryAddress'
import { quantityFault } from '../buying/sku'
import { orderedChannel, vouchersOnly } from '../payment/channels'
import { payBills, unifiedPay } from '../payment/payWays'
import { useOrderOnce } from '../payment/useOrderOnce'
import { usePayment, type PaySheetResult } from '../payment/usePayment'
import { useSubmit } from '../useSubmit'
import { piecesOf } from './amounts'
import { linesToRemove, orderRequest, sendOrder, type OrderRequest } from './orderRequest'
import { deliveryOf, orderTerms } from './orderTerms'
import { useOrderPrice } from './useOrderPrice'

export type OrderForm = ReturnType<typeof useOrderForm>

const mostAtOnce = 1_000_000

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
  /** They stay with the page: another order may be confirmed over it. */
  const goods = useKept('goods', handed)
  const data = reactive(goods.value)
  const keepGoods = () => (goods.value = { ...data })
  keepGoods()
  const terms = orderTerms(data, query)
  const offers = deliveryOf(data)
  const delivery = useDeliveryAddress()
  const given = handedRecord<AddressRecord>(undefined, query.address)
  if (given?.payStatus === 1) delivery.address = given

  /** 1 the buyer fetches the goods, 2 they are sent. */
  const side = useKept<1 | 2>('side', offers.onlyByShop ? 1 : 2)
  const isPickUp = computed(() => offers.onlyByShop || (offers.pickUp && side.value === 1))
  const remarks = useKept('remarks', '')

  const price = useOrderPrice(data, terms)

  function setQuantity({ goodsid }: OrderSkuLine, quantity: number) {
    for (const line of data.skuData.flatMap(({ arr }) => arr))
      if (line.goodsid === goodsid) line.skuNum = quantity
    price.vouchers.drop()
    keepGoods()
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
  const due = computed(() => order.wish?.due ?? price.amounts.due)

  async function place(paymentChannel: number) {
    const { amounts, coupons, takesCoupons } = price
    const voucher = price.vouchers.chosen
    const bought = terms.isFromCart && getStored('removeIdData')
    const request = orderRequest({
      data,
      terms,
      address: delivery.address,
      pickUp: isPickUp.value,
      contactOnly: side.value === 1,
      remarks: remarks.value,
      voucher: voucher && { kind: voucher.kind, amount: amounts.byVoucher },
      couponId: takesCoupons ? coupons.chosen?.id : undefined,
      paymentChannel: orderedChannel(paymentChannel, voucher !== undefined),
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

  /** Why the order cannot be placed as it stands. */
  function fault() {
    const { address } = delivery
    if (side.value === 1 && !address?.id) return '请选择收货地址'
    if (side.value === 2 && address?.name === '') return '请填写收货姓名'
    if (side.value === 2 && !validationRules.phone.test(address?.phone ?? ''))
      return '收货地址信息异常，请重新选择'
    for (const { skuNum, count } of data.skuData.flatMap(({ arr }) => arr)) {
      const wrong = quantityFault(skuNum, count)
      if (wrong) return wrong
    }
    if (!Number(price.amounts.total)) return '商品价格异常，请重新选择'
    if (terms.isVoucherGoods) return price.vouchers.fault()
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

  /** Answers whether everything has come by which an order is judged. */
  async function isKnown() {
    const answers = await Promise.all([price.isKnown(), query.address ? true : delivery.isKnown()])
    return !answers.includes(false)
  }

  const submit = useSubmit(async () => {
    if (!order.wish) {
      showLoading('请稍等...')
      const wrong = (await isKnown().finally(hideLoading)) ? fault() : '订单信息加载失败，请重试'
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
    return isKnown()
  })

  // Who comes back, such as from signing in, finds what had failed asked for again.
  onShow(() => void (order.wish || isKnown()))

  return reactive({
    data,
    terms,
    offers,
    delivery,
    side,
    isPickUp,
    remarks,
    price,
    due,
    pieces: computed(() => piecesOf(data.skuData)),
    setQuantity,
    order,
    payment,
    submit,
    load,
  })
}
