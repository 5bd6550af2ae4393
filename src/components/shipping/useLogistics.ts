import { shallowReactive } from 'vue'
import { addressOf, hideLoading, showLoading, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { ordersApi, type LogisticsTrace } from '@/common/api/orders'
import { useApp } from '@/common/services'
import { appConfig } from '@/common/settings'
import { useSubmit } from '../useSubmit'

export type Logistics = ReturnType<typeof useLogistics>

/**
 * Follows parcels. One that the mall's couriers do not know is looked up on a page outside, unless the person `stays`:
 * then he reads what they say.
 *
 *   const logistics = useLogistics()
 *   <button @click="logistics.open(parcelKey(shipNumber, consigneePhone))">查看物流</button>
 *   <logistics-bullet :logistics="logistics" />
 */
export function useLogistics({ stays = false } = {}) {
  const { $common } = useApp()
  const api = useApi(ordersApi)

  async function ask(shipNumber: string) {
    showLoading('查询中...')
    const reply = await api.getLogisticsByShipNumber({ shipNumber }).finally(hideLoading)
    if (!reply.success) void toast(reply.message)
    return reply
  }

  const open = useSubmit(async (key: string) => {
    if (!key) return toast('暂无物流信息')
    const reply = await ask(key)
    if (!reply.success) return
    const parcels = parcelsIn(key)
    if (reply.data) return void Object.assign(logistics, { trace: reply.data, parcels, show: true })
    if (stays) return toast(reply.message)
    const url = `${appConfig.parcelTrackingUrl}?from=openv`
    $common.routerJump(addressOf('/pages_user/order/webLogistics', { url }), 'navigateTo', {
      data: parcels.map(({ number }) => number),
    })
  })
  const follow = useSubmit(async (parcel: Parcel) => {
    const reply = await ask(parcel.key)
    if (reply.success) logistics.trace = reply.data ?? { ...noTrace, number: parcel.number }
  })

  const logistics = shallowReactive({
    show: false,
    /** Of the parcel that shows. */
    trace: undefined as LogisticsTrace | undefined,
    /** All that were asked for. */
    parcels: [] as Parcel[],
    open,
    /** Shows another of them. */
    follow,
    close: () => void (logistics.show = false),
  })
  return logistics
}

interface Parcel {
  number: string
  /** By which it is asked for. */
  key: string
}
const noTrace: LogisticsTrace = { expName: '暂无物流信息', expPhone: '', number: '', list: [] }

function parcelsIn(key: string): Parcel[] {
  const [numbers = '', phone = ''] = key.split(':')
  return numbers.split('#').map((number) => ({ number, key: parcelKey(number, phone) }))
}

/** What shops ask with: the parcels' numbers, and the end of the consignee's phone. Without a number there is nothing. */
export const parcelKey = (shipNumber = '', phone = '') => {
  const number = shipNumber.trim()
  return number && phone ? `${number}:${phone.slice(-4)}` : number
}
