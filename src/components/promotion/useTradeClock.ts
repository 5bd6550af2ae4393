import { onScopeDispose, ref } from 'vue'
import { onShow, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { promotionMarketApi, type TradeTimes } from '@/common/api/promotionMarket'
import { readDate } from '@/common/dates'
import { responseOf } from '@/common/reply'

/** Said where somebody buys or releases while the market is closed. */
export const marketClosed = '系统数据更新中，请稍后购买'

export const isTrading = ({ data = [], isweek }: TradeTimes, now: number) =>
  !isweek &&
  data.some(({ start_time, end_time }) => {
    const [from, to] = [readDate(start_time), readDate(end_time)]
    return from !== undefined && to !== undefined && from.getTime() <= now && now <= to.getTime()
  })

/**
 * Whether the market is open, by its server's clock, from second to second. As long as nobody knows, it is taken to be:
 * the server has the last word.
 */
export function useTradeClock() {
  const api = useApi(promotionMarketApi)
  const isOpen = ref(true)
  let tick: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(tick)
  onScopeDispose(stop)

  onShow(async () => {
    const reply = await responseOf(api.queryTradeTime())
    stop()
    if (!reply) return
    if (!reply.success) return void toast(reply.message)
    const times = reply.data
    if (!times) return
    const ahead = Number(times.system_time) - Date.now()
    const look = () => (isOpen.value = isTrading(times, Date.now() + ahead))
    look()
    tick = setInterval(look, 1000)
  })
  return isOpen
}
