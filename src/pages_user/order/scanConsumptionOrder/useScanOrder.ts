import { computed, reactive } from 'vue'
import { onShow, toast, usePageState, usePage } from '@/kit'
import { bindApi } from '@/common/api/endpoint'
import { scanOrdersApi, type ScanOrderRequest } from '@/common/api/scanOrders'
import { decimalMath } from '@/common/decimal'
import { sumOf, totalOf } from '@/common/orders/order'
import { readLine } from '@/common/orders/replies/read'
import { isLoginExpired } from '@/common/reply'
import { readScanOrder } from '@/common/orders/scanOrder'
import { useApp } from '@/common/services'
import { dropStored, getStored, setStored } from '@/common/stored'
import { useDeliveryAddress } from '@/components/address/useDeliveryAddress'
import { confirmChangedOffer } from '@/components/ordering/confirmChangedOffer'
import { orderEnd } from '@/components/ordering/orderEnd'
import { payBills } from '@/components/payment/payWays'
import { useOrderOnce } from '@/components/payment/useOrderOnce'
import { usePayment } from '@/components/payment/usePayment'
import { useRecord } from '@/components/useRecord'
import { useSubmit } from '@/components/useSubmit'

const ownPage = '/pages_user/order/scanConsumptionOrder'

/** The order of what stands in a scanned code: it is placed once, as soon as a way to pay it has been chosen. */
export function useScanOrder() {
  const services = useApp()
  const { routerJump } = services.$common
  const api = bindApi(scanOrdersApi, services)

  const { q } = usePage().query
  const scanned = q === undefined ? undefined : readScanOrder(q)
  if (scanned) setStored('qrCodeResult', scanned)
  const code = q === undefined ? getStored('qrCodeResult') || undefined : scanned

  const record = useRecord(async () => {
    const { shopId = '', pData = [] } = code ?? {}
    const reply = await api.queryScannedGoods({ shopId, repositoryIds: pData.map(({ p }) => p) })
    if (isLoginExpired(reply.code)) {
      setStored('sourceRouteObj', { type: 'reLaunch', url: ownPage })
      routerJump('/pages_login/index', 'redirectTo')
    }
    return reply
  })

  const lines = computed(() =>
    (record.data?.productInfos ?? []).map((goods) =>
      readLine({
        repositoryId: String(goods.repositoryId),
        productImage: goods.productImage,
        productName: goods.productName,
        groupName: goods.productDetailGroupName,
        price: goods.price,
        // Of two numbers for the same goods the last one counts.
        quantity: code?.pData.findLast(({ p }) => String(p) === String(goods.repositoryId))?.n,
      }),
    ),
  )
  const total = computed(() => decimalMath.round(sumOf(lines.value.map(totalOf))))

  const delivery = useDeliveryAddress()
  /** 1 the buyer fetches the goods, 2 they are sent. */
  const side = usePageState<1 | 2>('side', 1)
  onShow(() => void delivery.isKnown())

  const order = useOrderOnce(api.createScanOrder)
  function finish() {
    dropStored('qrCodeResult')
    routerJump('/pages_user/order/search?id=0', 'redirectTo')
  }
  const payment = usePayment(finish)

  const compose = (paymentChannel: number): ScanOrderRequest => ({
    addressId: side.value === 2 ? String(delivery.address?.id) : '',
    selfPickup: side.value === 1 ? 1 : 0,
    paymentChannel,
    orderItems: lines.value.map(({ quantity, repositoryId }) => ({ quantity, repositoryId })),
    shownAmount: total.value,
  })
  const place = (channel: number) =>
    order.place(compose(channel)).finally(() => {
      const offer = { total: () => `¥${total.value}`, renew: record.load, delivery, payment, buy }
      if (!order.wish) void confirmChangedOffer(offer)
    })

  /** The order may have been paid or given up elsewhere. */
  async function follow() {
    const end = order.ordernum && (await orderEnd(services, order.ordernum))
    if (!end) return
    payment.close()
    if (end === 'paid') return finish()
    order.forget()
    void toast('订单已取消，可重新下单')
  }

  const buy = useSubmit(async () => {
    if (!lines.value.length) return toast('暂无可购买的商品')
    if (side.value === 2 && !(await delivery.isKnown())) return toast('订单信息加载失败，请重试')
    if (side.value === 2 && !delivery.address?.id) return delivery.complain('请选择物流收货地址')
    const { ordernum } = order
    return payment.open({
      price: total.value,
      orderType: 'memberOrder',
      way: payBills({ isScanned: true }),
      onRefused: follow,
      ...(ordernum ? { ordernum } : { place }),
    })
  })

  return reactive({
    code,
    record,
    lines,
    pieces: computed(() => lines.value.reduce((sum, { quantity }) => sum + quantity, 0)),
    total,
    offers: { pickUp: true, parcel: true, onlyByShop: false },
    delivery,
    side,
    order,
    payment,
    buy,
  })
}
