import { onMounted, shallowRef } from 'vue'
import { onUnload, wait } from '@/kit'
import { formatDate, midnight } from '@/common/dates'
import { responseOf } from '@/common/reply'
import { serverNow } from '@/common/serverClock'
import { useApp } from '@/common/services'
import { currentUser } from '@/common/signIn/user'
import { getStored, setStored } from '@/common/stored'
import { mallOrderState } from '@/components/payment/mallOrderState'
import { maxPaymentTime } from '@/components/payment/useStartedPayments'

/** A sale whose customer was asked to pay by scanning their code. */
export interface ScannedSale {
  ordernum: string
  amount: string
  remark: string
  /** 1 WeChat, 2 Alipay. */
  channel: 1 | 2
  /** When the code was scanned. */
  at: number
  /** `closed`: the order was cancelled, so that it can no longer be paid. */
  state: 'waiting' | 'paid' | 'closed'
  /** The payment service's message. */
  reason?: string
  /** No server has stated the result at the last lookup. */
  isUnreachable?: boolean
}

declare module '@/common/stored' {
  interface Stored {
    /** Sales at the counter whose result the merchant has not seen yet, by shop id. */
    scannedSales: Record<string, ScannedSale[]>
  }
}

/** In ms. Customers have usually entered their password or given up by then. */
const usualTime = 600_000

/** Names a sale, such as "10:01的¥12.50". */
export function saleName({ at, amount }: ScannedSale) {
  const isToday = at >= midnight(serverNow())
  return `${formatDate(at, isToday ? 'hh:mm' : 'MM月dd日 hh:mm')}的¥${amount}`
}
export const saleStates = { waiting: '还没有到账', paid: '已到账', closed: '没有收到，订单已关闭' }
export const saleText = (sale: ScannedSale) => saleName(sale) + saleStates[sale.state]

/**
 * The sales at the counter from the scan of the customer's code until the merchant has seen their result. Each sale has
 * a payment of its own, which may arrive after the next sale has begun. Their results are looked up while the page is
 * open, at growing intervals.
 */
export function useScannedSales(onSettled: (sale: ScannedSale) => unknown) {
  const services = useApp()
  const shopId = currentUser()?.shopId ?? ''
  const all = shallowRef((getStored('scannedSales') || {})[shopId] ?? [])
  const find = (ordernum: string) => all.value.find((sale) => sale.ordernum === ordernum)

  function write(sales: ScannedSale[]) {
    all.value = sales.filter(({ state, at }) => state !== 'waiting' || serverNow() - at < maxPaymentTime)
    setStored('scannedSales', { ...(getStored('scannedSales') || {}), [shopId]: all.value })
  }
  const forget = (ordernum: string) => write(all.value.filter((sale) => sale.ordernum !== ordernum))
  const save = (sale: ScannedSale) =>
    write([sale, ...all.value.filter(({ ordernum }) => ordernum !== sale.ordernum)])

  function settle(ordernum: string, state: 'paid' | 'closed') {
    const sale = find(ordernum)
    if (sale?.state !== 'waiting') return
    const settled = { ...sale, state, reason: undefined }
    write(all.value.map((each) => (each === sale ? settled : each)))
    onSettled(settled)
  }

  /** Looks up the result of a sale. Resolves to whether a server has stated it. */
  async function check({ ordernum }: ScannedSale) {
    const state = await responseOf(mallOrderState(services, ordernum, { kind: 'counterSale' }))
    const isUnreachable = state === undefined
    if (state === 'paid' || state === 'closed') settle(ordernum, state)
    else write(all.value.map((sale) => (sale.ordernum === ordernum ? { ...sale, isUnreachable } : sale)))
    return !isUnreachable
  }

  let isOpen = true
  onUnload(() => (isOpen = false))
  onMounted(async () => {
    const checkedAt = new Map<string, number>()
    for (; isOpen; await wait(2000))
      for (const sale of all.value.filter(({ state }) => state === 'waiting')) {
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
    forget,
    check,
    /** Sales with a result, and those whose customers may still be paying. */
    get open() {
      return all.value.filter(({ state, at }) => state !== 'waiting' || serverNow() - at < usualTime)
    },
  }
}
