import { shallowReactive } from 'vue'
import { addressOf, hideLoading, showLoading, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { ordersApi, type LogisticsTrace } from '@/common/api/orders'
import { joinedParcelNumbers, parcelNumbersIn } from '@/common/orders/parcelNumbers'
import { useApp } from '@/common/services'
import { appConfig } from '@/common/settings'
import { useSubmit } from '../useSubmit'

export type Logistics = ReturnType<typeof useLogistics>

/**
 * Tracks parcels. If the mall has no tracking data, an external tracking page opens; with `stays`, a toast shows the
 * server's message instead.
 *
 *     const logistics = useLogistics()
 *     <button @click="logistics.open(parcelKey(shipNumber, consigneePhone))">查看物流</button>
 *     <logistics-bullet :logistics="logistics" />
 */
export function useLogistics({ stays = false } = {}) {
  const { $common } = useApp()
  const api = useApi(ordersApi)

  async function request(shipNumber: string) {
    showLoading('查询中...')
    const reply = await api.getLogisticsByShipNumber({ shipNumber }).finally(hideLoading)
    if (!reply.success) void toast(reply.message)
    return reply
  }

  const open = useSubmit(async (key: string) => {
    if (!key) return toast('暂无物流信息')
    const reply = await request(key)
    if (!reply.success) return
    const parcels = parcelsIn(key)
    if (reply.data) return void Object.assign(logistics, { trace: reply.data, parcels, show: true })
    if (stays) return toast(reply.message || '暂无物流信息')
    const url = `${appConfig.parcelTrackingUrl}?from=openv`
    $common.routerJump(addressOf('/pages_user/order/webLogistics', { url }), 'navigateTo', {
      data: parcels.map(({ number }) => number),
    })
  })
  const showParcel = useSubmit(async (parcel: Parcel) => {
    const reply = await request(parcel.key)
    if (reply.success) logistics.trace = reply.data ?? { ...emptyTrace, number: parcel.number }
  })

  const logistics = shallowReactive({
    show: false,
    /** Tracking data of the shown parcel. */
    trace: undefined as LogisticsTrace | undefined,
    /** All parcels of the order. */
    parcels: [] as Parcel[],
    open,
    /** Shows another parcel of the order. */
    showParcel,
    close: () => void (logistics.show = false),
  })
  return logistics
}

interface Parcel {
  number: string
  /** The key to request its tracking data with. */
  key: string
}
const emptyTrace: LogisticsTrace = { expName: '暂无物流信息', expPhone: '', number: '', list: [] }

function parcelsIn(key: string): Parcel[] {
  const [numbers = '', phone = ''] = key.split(':')
  return parcelNumbersIn(numbers).map((number) => ({ number, key: parcelKey(number, phone) }))
}

/**
 * The key for a shop's tracking request: the parcel numbers and the last four digits of the consignee's phone. Empty
 * without a number.
 */
export const parcelKey = (shipNumber = '', phone = '') => {
  const number = joinedParcelNumbers(shipNumber)
  return number && phone ? `${number}:${phone.slice(-4)}` : number
}
