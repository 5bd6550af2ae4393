import { computed, reactive, watch } from 'vue'
import { modal, scanCode, toast, usePageState, usePage } from '@/kit'
import { counterApi, type CounterChannel } from '@/common/api/counter'
import { useApi } from '@/common/api/endpoint'
import { serverNow } from '@/common/serverClock'
import { currentUser } from '@/common/signIn/user'
import { useOrderOnce } from '@/components/payment/useOrderOnce'
import { ensurePermission } from '@/components/permission/ensurePermission'
import { useSubmit } from '@/components/useSubmit'
import { isUnpaid, saleText, useScannedSales, type ScannedSale } from './useScannedSales'

/**
 * Takes payments by scanning the code on the customer's phone. Each sale is one order, however often its payment is
 * tried. Its result is shown until the merchant has closed it; the results of earlier sales are listed on the page.
 */
export function useCollection() {
  const form = reactive({ amount: usePageState('amount', ''), remark: usePageState('remark', '') })
  const page = usePage()
  const api = useApi(counterApi)
  const order = useOrderOnce({
    request: {
      kind: 'counter order',
      send: ({ amount, remark, channel }: typeof form & { channel: CounterChannel }, key) =>
        api.createCounterOrder(
          {
            amount,
            buyerMessage: remark,
            paymentChannel: channel,
            sellGroupType: 16,
            wlStatus: 1,
            shopId: currentUser()?.shopId ?? '',
            userId: 0,
            orderSource: 'KELVO_APP',
          },
          key,
        ),
      // Money is taken only by the scan, which needs the order's number. A lost order stays unpaid.
      trace: ({ amount }) => amount,
      nameOf: (amount) => `¥${amount}的收款`,
    },
  })

  const sales = useScannedSales((sale) => void toast(saleText(sale)))
  const result = computed(() => sales.shown)

  /** A note reminds the merchant of a customer who may still be paying. */
  function closeResult() {
    const sale = result.value
    if (sale) sales.change(sale, { place: sale.state === 'waiting' ? 'note' : 'none' })
  }

  async function scan(sale: Omit<ScannedSale, 'at' | 'state' | 'place'>) {
    const authCode = (await ensurePermission('CAMERA')) && (await scanCode(page))
    const { ordernum, amount, remark, channel } = sale
    const earlier = sales.find(ordernum)
    // An earlier payment of the sale may have arrived in the meantime.
    if (!authCode || (earlier && !isUnpaid(earlier))) return
    // Stored before the request, because the customer may pay although its response is lost.
    const scanned: ScannedSale = {
      ...sale,
      at: serverNow(),
      state: 'waiting',
      place: 'sheet',
      reason: undefined,
      isUnreachable: false,
    }
    sales.save(scanned)
    // The sale keeps its amount. The form is for the next customer.
    if (!earlier) Object.assign(form, { amount: '', remark: '' })
    const response = api.takeScanPayment({
      authCode,
      customStr: remark,
      goodsName: '线下商品',
      out_trade_no: ordernum,
      payType: channel,
      total_fee: amount,
    })
    // A lost response takes a minute to fail. The next customer can pay once the order's record shows the payment.
    const isSettled = () => sales.find(ordernum)?.state !== 'waiting'
    const settled = new Promise<undefined>((done) => watch(isSettled, () => done(undefined), { once: true }))
    const reply = await Promise.race([response, settled])
    if (isSettled()) return
    // The merchant may have closed the sheet before the payment service responded.
    sales.change(scanned, { place: 'sheet', reason: reply?.message })
    if (reply?.success) return sales.settle(ordernum, 'paid')
    await sales.check(scanned)
  }

  const collect = useSubmit(async (channel: CounterChannel) => {
    const { amount, remark } = form
    const { ordernum } = await order.place({ amount, remark, channel })
    order.forget()
    await scan({ ordernum, amount, remark, channel })
  })

  /** Scans another code for the sale whose result is shown. */
  const collectAgain = useSubmit(async () => {
    const sale = result.value
    if (!sale) return
    const isKnown = await sales.check(sale)
    if (!result.value || !isUnpaid(result.value)) return
    const question = `暂时查不到¥${sale.amount}的收款结果。请顾客确认没有付款，再重新收款。`
    if (
      isKnown ||
      (await modal(page, {
        title: '重新收款',
        content: question,
        confirmText: '顾客没有付款',
        isRisky: true,
      }))
    )
      await scan(sale)
  })

  return reactive({
    form,
    collect,
    collectAgain,
    busy: computed(() => collect.busy || collectAgain.busy),
    result,
    closeResult,
    earlier: computed(() => sales.noted),
    show: (sale: ScannedSale) => sales.change(sale, { place: 'sheet' }),
    dismiss: (sale: ScannedSale) => sales.change(sale, { place: 'none' }),
  })
}
