import { onMounted, shallowRef } from 'vue'
import { onUnload, wait } from '@/kit'
import { formatDate, midnight } from '@/common/dates'
import { responseOf } from '@/common/reply'
import { serverNow } from '@/common/serverClock'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'
import { maxPaymentTime } from '@/common/storedPayments'
import { mallOrderState } from '@/components/payment/lookUpMallOrder'

/** A sale whose customer was asked to pay by scanning their code. */
export interface ScannedSale {
  ordernum: string
  amount: string
  remark: string
  /** 1 WeChat, 2 Alipay. */
  channel: 1 | 2
  /** When the code was scanned. */
  at: number
  /**
   * `waiting`: the customer may be entering their password. `refused`: the payment has failed, but may still arrive
   * late. `closed`: the order was cancelled, so that it can no longer be paid.
   */
  state: 'waiting' | 'refused' | 'paid' | 'closed'
  /**
   * Where the page shows the sale: in the sheet with its result, in a note, or nowhere once the merchant has seen it.
   */
  place: 'sheet' | 'note' | 'none'
  /** The payment service's reason for not taking the money. */
  reason?: string
  /** No server has stated the result at the last lookup. */
  isUnreachable?: boolean
}

declare module '@/common/stored' {
  interface Stored {
    /** Sales at the counter that may still be paid, or whose result the merchant has not seen yet, by shop id. */
    scannedSales: Record<string, ScannedSale[]>
  }
}

/** Whether the customer may still be at the counter. */
const isRecent = ({ at }: ScannedSale) => serverNow() - at < 600_000

const states = {
  waiting: '还没有到账',
  refused: '收款失败',
  paid: '已到账',
  closed: '没有收到，订单已关闭',
}
/** Describes a sale, such as "10:01的¥12.50已到账". */
export function saleText({ at, amount, state }: ScannedSale) {
  const isToday = at >= midnight(serverNow())
  return `${formatDate(at, isToday ? 'hh:mm' : 'MM月dd日 hh:mm')}的¥${amount}${states[state]}`
}

/** Whether the sale can still be paid. */
export const isUnpaid = ({ state }: ScannedSale) => state === 'waiting' || state === 'refused'

/** Whether the customer may still be entering their password, although the payment service has taken no money yet. */
const mayBePaying = (reason?: string) =>
  !reason || /等待|需要.*密码|正在|支付中|付款中|处理中|系统|繁忙|超时|稍后/.test(reason)

/**
 * The sales at the counter from the scan of the customer's code until the merchant has seen their result. Each sale has
 * a payment of its own, which may arrive after the next sale has begun. Their results are looked up while the page is
 * open, at growing intervals.
 */
export function useScannedSales(onSettled: (sale: ScannedSale) => unknown) {
  const services = useApp()
  const shopId = currentUser()?.shopId ?? ''
  /** Read again for each change, since another tab may have stored a sale. */
  const stored = () =>
    ((getStored('scannedSales') || {})[shopId] ?? []).map((sale) => ({
      ...sale,
      // Earlier versions of the app stored no place for notes.
      place: sale.place ?? 'note',
    }))
  const all = shallowRef(stored())
  // The phone has ended the app while a result was shown. After a while, the merchant needs to know when that was.
  for (const sale of all.value) if (sale.place === 'sheet' && !isRecent(sale)) change(sale, { place: 'note' })
  const find = (ordernum: string) => all.value.find((sale) => sale.ordernum === ordernum)

  function write(sales: ScannedSale[]) {
    all.value = sales.filter((sale) =>
      isUnpaid(sale) ? serverNow() - sale.at < maxPaymentTime : sale.place !== 'none',
    )
    setStored('scannedSales', { ...(getStored('scannedSales') || {}), [shopId]: all.value })
  }
  const save = (sale: ScannedSale) =>
    write([sale, ...stored().filter(({ ordernum }) => ordernum !== sale.ordernum)])
  function change({ ordernum }: ScannedSale, changes: Partial<ScannedSale>) {
    write(stored().map((sale) => (sale.ordernum === ordernum ? { ...sale, ...changes } : sale)))
  }

  function settle(ordernum: string, state: 'paid' | 'closed') {
    const sale = find(ordernum)
    if (!sale || !isUnpaid(sale)) return
    // A sale that the merchant has given up is only worth a note if it was paid after all.
    const place = sale.place === 'none' && state === 'paid' ? 'note' : sale.place
    change(sale, { state, place, reason: undefined })
    if (place === 'note') onSettled({ ...sale, state })
  }

  /** Looks up the result of a sale. Resolves to whether a server has stated it. */
  async function check(sale: ScannedSale) {
    const { ordernum } = sale
    const state = await responseOf(mallOrderState(services, ordernum, { kind: 'counterSale' }))
    const isUnreachable = state === undefined || state === 'unknown'
    if (state === 'paid' || state === 'closed') settle(ordernum, state)
    else if (isUnreachable || mayBePaying(find(ordernum)?.reason)) change(sale, { isUnreachable })
    else change(sale, { isUnreachable, state: 'refused' })
    return !isUnreachable
  }

  let isOpen = true
  onUnload(() => (isOpen = false))
  onMounted(async () => {
    const checkedAt = new Map<string, number>()
    for (; isOpen; await wait(2000))
      for (const sale of all.value.filter(isUnpaid)) {
        const now = serverNow()
        if (now - (checkedAt.get(sale.ordernum) ?? 0) < (now - sale.at) / 10) continue
        checkedAt.set(sale.ordernum, now)
        await check(sale)
      }
  })

  return {
    find,
    save,
    settle,
    check,
    change,
    /** The sale whose result is shown in a sheet. */
    get shown() {
      return all.value.find(({ place }) => place === 'sheet')
    },
    /** Earlier sales with a result that the merchant has not seen, or whose customers may still be paying. */
    get noted() {
      return all.value.filter((sale) => sale.place === 'note' && (!isUnpaid(sale) || isRecent(sale)))
    },
  }
}
