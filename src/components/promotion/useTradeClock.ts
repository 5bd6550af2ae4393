import { onScopeDispose, ref } from 'vue'
import { onShow, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { promotionMarketApi, type TradeTimes } from '@/common/api/promotionMarket'
import { readDate } from '@/common/dates'
import { responseOf } from '@/common/reply'

/** Shown when the user tries to buy or release units while the market is closed. */
export const marketClosed = '系统数据更新中，请稍后购买'

export const isTrading = ({ data = [], isweek }: TradeTimes, now: number) =>
  !isweek &&
  data.some(({ start_time, end_time }) => {
    const [from, to] = [readDate(start_time), readDate(end_time)]
    return from !== undefined && to !== undefined && from.getTime() <= now && now <= to.getTime()
  })

/**
 * Whether the market is open, by the server's clock, updated every second. Defaults to open until the times have
 * loaded; the server rejects orders outside them anyway.
 */
export function useTradeClock() {
  const api = useApi(promotionMarketApi)
  const isOpen = ref(true)
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onScopeDispose(stop)

  onShow(async () => {
    const reply = await responseOf(api.queryTradeTime())
    stop()
    if (!reply) return
    if (!reply.success) return void toast(reply.message)
    const times = reply.data
    if (!times) return
    const clockOffset = Number(times.system_time) - Date.now()
    const update = () => (isOpen.value = isTrading(times, Date.now() + clockOffset))
    update()
    timer = setInterval(update, 1000)
  })
  return isOpen
}
