import { computed } from 'vue'
import { usePageState } from '@/kit'
import type { Yuan } from '@/common/api/goods'
import { decimalMath } from '@/common/decimal'
import { orderTrace, type OrderTrace } from '@/common/orders/findOrder'
import type { OrderSkuData, OrderSkuLine } from '@/common/orders/skuData'
import { setStored } from '@/common/stored'
import { validationRules } from '@/common/validationRules'
import { useDeliveryAddress } from '../address/useDeliveryAddress'
import { quantityFault, type Sku } from '../buying/sku'
import { orderChannelCode } from '../payment/channels'
import { orderRequest, type OrderBody } from './orderRequest'
import { deliveryOf, orderTerms } from './orderTerms'
import { useOrderPrice } from './useOrderPrice'

const maxPayment = 1_000_000

export interface OrderInput {
  request: OrderBody
  /** How to find the order when the response to its request was lost. */
  trace: OrderTrace
  /** The amount left to pay. */
  due: Yuan
}

export type OrderDraft = ReturnType<typeof useOrderDraft>

/**
 * An order that the buyer can still change: the goods, their destination and price. `query` is the page's (see
 * `OrderTerms`).
 */
export function useOrderDraft(chosen: OrderSkuData, query: Record<string, string>) {
  /** Kept with the page, because another order can be confirmed on top of it. */
  const data = usePageState<OrderSkuData>('goods', chosen)
  const isNewVisit = data.value === chosen
  data.value = { ...data.value }
  const terms = orderTerms(data.value, query)
  const offers = deliveryOf(data.value, terms)
  /** Whether the goods come from the cart and have not been ordered on this page. */
  const isInCart = usePageState('in cart', terms.isFromCart)
  const delivery = useDeliveryAddress()

  /** 1 pick-up, 2 delivery. */
  const side = usePageState<1 | 2>('side', offers.onlyByShop ? 1 : 2)
  const isPickUp = computed(() => offers.onlyByShop || (offers.pickUp && side.value === 1))
  const remarks = usePageState('remarks', '')

  const price = useOrderPrice(data, terms)

  function setData(changed: OrderSkuData) {
    data.value = changed
    setStored('skuData', changed)
  }
  function changeLine({ goodsid }: OrderSkuLine, change: Partial<OrderSkuLine>) {
    const skuData = data.value.skuData.map((shop) => ({
      ...shop,
      arr: shop.arr.map((line) => (line.goodsid === goodsid ? { ...line, ...change } : line)),
    }))
    setData({ ...data.value, skuData })
  }
  const setQuantity = (line: OrderSkuLine, skuNum: number) => changeLine(line, { skuNum })
  /** Changes the line to another specification of the same goods and resets its quantity to 1. */
  const setSku = (line: OrderSkuLine, { id, name, price, stock, picture }: Sku) =>
    changeLine(line, { goodsid: id, g: name, price, count: stock, img: picture, skuNum: 1 })

  /** The minimum quantity of a line. It applies to franchise stores only. */
  const minimumOf = ({ buyMinQuantity = data.value.buyMinQuantity }: OrderSkuLine) =>
    (terms.isPurchase && buyMinQuantity) || 1

  /** Freezes the order as it is now. The returned function adds the payment channel. */
  function compose() {
    const { amounts, coupons, acceptsCoupons, vouchers } = price
    const { chosen } = vouchers
    const draft = {
      data: data.value,
      terms,
      address: delivery.address,
      pickUp: isPickUp.value,
      contactOnly: side.value === 1,
      remarks: remarks.value,
      voucher: chosen && { kind: chosen.kind, amount: amounts.byVoucher },
      couponId: acceptsCoupons && Number(amounts.discount) ? coupons.chosen?.id : undefined,
      due: amounts.due,
    }
    const trace = orderTrace(
      data.value.skuData
        .flatMap(({ arr }) => arr)
        .map(({ tit, g, gui, skuNum }) => ({ productName: tit, groupName: g ?? gui, quantity: skuNum })),
      terms.isVoucherGoods ? `${amounts.total}提货券` : `¥${amounts.due}`,
    )
    const { isOlderPay } = terms
    return (channel: number): OrderInput => ({
      trace,
      request: orderRequest({
        ...draft,
        paymentChannel: orderChannelCode(channel, { vouchers: chosen !== undefined, isOlderPay }),
      }),
      due: amounts.due,
    })
  }

  /** Resolves to whether the price and the address have loaded, which the checks below need. */
  async function ensureLoaded() {
    const results = await Promise.all([price.ensureLoaded(), delivery.ensureLoaded()])
    return !results.includes(false)
  }

  /** Whether the page shows the price and the address, even if not everything has loaded. */
  const isShown = () =>
    delivery.address !== undefined &&
    price.factor !== undefined &&
    (!terms.isVoucherGoods || price.vouchers.all.length > 0)

  /** What is wrong with the delivery or pick-up details. */
  function deliveryFault() {
    const { address } = delivery
    if (side.value === 1 && !address?.id) return '请选择收货地址'
    if (side.value === 2 && address?.name === '') return '请填写收货姓名'
    if (side.value === 2 && !validationRules.phone.test(address?.phone ?? ''))
      return '收货地址信息异常，请重新选择'
    return undefined
  }

  /** Any other reason why the order cannot be placed. */
  function fault() {
    for (const line of data.value.skuData.flatMap(({ arr }) => arr)) {
      const wrong = quantityFault(line.skuNum, line.count, minimumOf(line))
      if (wrong) return wrong
      // A price of 0 is allowed, a missing one is not.
      if (Number.isNaN(parseFloat(String(line.price)))) return '商品价格异常，请重新选择'
    }
    if (terms.isVoucherGoods) return price.vouchers.fault()
    return decimalMath.compare(price.amounts.due, maxPayment) > 0 ? '单次支付金额已超过限额哦' : undefined
  }

  return {
    data,
    setData,
    isNewVisit,
    terms,
    isInCart,
    offers,
    delivery,
    side,
    isPickUp,
    remarks,
    price,
    setQuantity,
    setSku,
    minimumOf,
    compose,
    ensureLoaded,
    isShown,
    deliveryFault,
    fault,
  }
}
