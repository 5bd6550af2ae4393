import { shallowReactive } from 'vue'
import { addressOf, hideLoading, showLoading, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { ordersApi, type LogisticsTrace } from '@/common/api/orders'
import { useApp } from '@/common/services'
import { appConfig } from '@/common/settings'
import { useSubmit } from '../useSubmit'

export type Logistics = ReturnType<typeof useLogistics>

/**
 * Follows parcels. One that the mall's couriers do not know is looked up on a page outside.
 *
 *   const logistics = useLogistics()
 *   <button @click="logistics.open(parcelKey(shipNumber, consigneePhone))">查看物流</button>
 *   <logistics-bullet :logistics="logistics" />
 */
export function useLogistics() {
  const { $common } = useApp()
  const api = useApi(ordersApi)

  const open = useSubmit(async (shipNumber: string) => {
    if (!shipNumber) return toast('暂无物流信息')
    showLoading('查询中...')
    const reply = await api.getLogisticsByShipNumber({ shipNumber }).finally(hideLoading)
    if (!reply.success) return toast(reply.message)
    if (reply.data) Object.assign(logistics, { trace: reply.data, show: true })
    else $common.routerJump(addressOf('/pages_user/order/webLogistics', { url: appConfig.parcelTrackingUrl }))
  })

  const logistics = shallowReactive({
    show: false,
    trace: undefined as LogisticsTrace | undefined,
    open,
    close: () => void (logistics.show = false),
  })
  return logistics
}

/** What shops ask with: the parcels' numbers, and the end of the consignee's phone. Without a number there is nothing. */
export const parcelKey = (shipNumber: string, phone = '') => {
  const number = shipNumber.trim()
  return number && phone ? `${number}:${phone.slice(-4)}` : number
}
